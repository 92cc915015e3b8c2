import type { HeatSource } from '../../../../../core/catalog/binding/buderus/overview';
import styles from './buderus.module.css';

/** A list of heat sources, each with its power or its fault. */
export function HeatSources({ sources }: { sources: readonly HeatSource[] }) {
  const columns = sources.length > 4 ? 2 : 1;
  return (
    <ul className={styles.sources} style={{ '--rows': Math.ceil(sources.length / columns) }}>
      {sources.map(({ key, label, power = 0, text, error }) => (
        <li key={key} title={`${label}: ${error ?? text}`}>
          <span className={styles.name}>{label}</span>
          {error ? (
            <span className={styles.error}>{error}</span>
          ) : (
            <>
              <span className={styles.bar}>
                <span style={{ width: `${Math.min(Math.max(power, 0), 100)}%` }} />
              </span>
              <span className={styles.power}>{text}</span>
            </>
          )}
        </li>
      ))}
    </ul>
  );
}
