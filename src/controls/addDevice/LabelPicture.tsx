import styles from './addDevice.module.css';

/** The label with the serial number on a device. */
export const LabelPicture = () => (
  <svg className={styles.label} viewBox="0 0 280 92" aria-hidden>
    <rect x="1" y="1" width="278" height="90" rx="12" />
    <path d="M16 16h26v26H16zM50 16h26v26H50zM16 50h26v26H16zM50 50h10v10H50zM66 66h10v10H66z" />
    <path d="M92 33h172" strokeWidth="34" strokeDasharray="2 3 1 3 3 2 1 4 2 2 1 3" />
    <text x="92" y="74">
      S/N XXXX-XXXX-XXXX
    </text>
  </svg>
);
