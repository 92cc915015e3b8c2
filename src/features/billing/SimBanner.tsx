import styles from './billing.module.css';

/** A SIM card with its signal, across the width of the sheet. */
export const SimBanner = () => (
  <svg className={styles.banner} viewBox="0 0 390 170" aria-hidden>
    <g transform="rotate(-12 195 85)">
      <path
        className={styles.sim}
        d="M162 27h48l26 26v78a12 12 0 0 1-12 12h-62a12 12 0 0 1-12-12V39a12 12 0 0 1 12-12z"
      />
      <path
        className={styles.chip}
        d="M168 77h50v46h-50zM168 92h16M168 108h16M202 92h16M202 108h16M184 77v46M202 77v46"
      />
    </g>
    <path
      className={styles.waves}
      d="M262 60a36 36 0 0 1 0 50M280 46a58 58 0 0 1 0 78M128 60a36 36 0 0 0 0 50M110 46a58 58 0 0 0 0 78"
    />
  </svg>
);
