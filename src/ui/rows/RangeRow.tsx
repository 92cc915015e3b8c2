import { withUnit, writeNumber } from '../fields/number';
import { type Lockable } from './ConnectionScope';
import styles from './RangeRow.module.css';
import { Row } from './Row';

interface RangeRowProps extends Lockable {
  title?: string;
  low: number;
  high: number;
  min: number;
  max: number;
  unit?: string;
  onPress?: () => void;
  id?: string;
}

/** A pair of limits as a green band on the scale between `min` and `max`. */
export function RangeRow({ title, low, high, min, max, unit = '°', ...row }: RangeRowProps) {
  const from = Math.max(low, min);
  const to = Math.max(Math.min(high, max), from);
  const place = (value: number) => `${(100 * (value - min)) / (max - min || 1)}%`;
  const text = (value: number) => withUnit(writeNumber(value, Number.isInteger(value) ? 0 : 1), unit);
  const band = (
    <div className={styles.range}>
      <span>{text(from)}</span>
      <div className={styles.scale}>
        <div className={styles.band} style={{ left: place(from), right: `calc(100% - ${place(to)})` }} />
      </div>
      <span>{text(to)}</span>
    </div>
  );
  return <Row needsConnection {...row} title={title ?? band} below={title && band} />;
}
