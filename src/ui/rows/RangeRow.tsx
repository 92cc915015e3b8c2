import { withUnit, writeNumber } from '../fields/number';
import { type Lockable } from './ConnectionScope';
import styles from './RangeRow.module.css';
import { Row } from './Row';

interface RangeRowProps extends Lockable {
  title?: string;
  /** A missing limit is shown as "--". */
  low: number | undefined;
  high: number | undefined;
  min: number;
  max: number;
  unit?: string;
  onPress?: () => void;
  id?: string;
}

/** A row that shows two limits, and between them a green band on a red scale from `min` to `max`. */
export function RangeRow({ title, low, high, min, max, unit = '°', ...row }: RangeRowProps) {
  const shownLow = low === undefined ? undefined : Math.max(low, min);
  const shownHigh = high === undefined ? undefined : Math.max(Math.min(high, max), shownLow ?? min);
  const limitText = (value: number | undefined) =>
    value === undefined ? '--' : withUnit(writeNumber(value, Number.isInteger(value) ? 0 : 1), unit);
  const percent = (value: number) => Math.min((100 * (value - min)) / (max - min || 1), 100);
  const scale = (
    <div className={styles.scale}>
      <span>{limitText(shownLow)}</span>
      {shownLow === undefined || shownHigh === undefined ? (
        <i />
      ) : (
        <i data-set>
          <i style={{ left: `${percent(shownLow)}%`, right: `${100 - percent(shownHigh)}%` }} />
        </i>
      )}
      <span>{limitText(shownHigh)}</span>
    </div>
  );
  return <Row needsConnection {...row} title={title ?? scale} below={title && scale} />;
}
