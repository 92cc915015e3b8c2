import { withUnit, writeNumber } from '../fields/number';
import { type Lockable } from './ConnectionScope';
import styles from './RangeRow.module.css';
import { Row } from './Row';

interface RangeRowProps extends Lockable {
  title?: string;
  /** One that isn't set reads "--". */
  low: number | undefined;
  high: number | undefined;
  min: number;
  max: number;
  unit?: string;
  onPress?: () => void;
  id?: string;
}

/** A pair of limits as a green band on the scale between `min` and `max`. */
export function RangeRow({ title, low, high, min, max, unit = '°', ...row }: RangeRowProps) {
  const from = low === undefined ? undefined : Math.max(low, min);
  const to = high === undefined ? undefined : Math.max(Math.min(high, max), from ?? min);
  const isBand = from !== undefined && to !== undefined;
  const place = (value: number) => `${(100 * (value - min)) / (max - min || 1)}%`;
  const text = (value: number | undefined) =>
    value === undefined ? '--' : withUnit(writeNumber(value, Number.isInteger(value) ? 0 : 1), unit);
  const band = (
    <div className={styles.range}>
      <span>{text(from)}</span>
      <div className={styles.scale} data-unset={!isBand || undefined}>
        {isBand && <div className={styles.band} style={{ left: place(from), right: `calc(100% - ${place(to)})` }} />}
      </div>
      <span>{text(to)}</span>
    </div>
  );
  return <Row needsConnection {...row} title={title ?? band} below={title && band} />;
}
