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

/** A row that shows two limits as the ends of a green band, on a scale from `min` to `max`. */
export function RangeRow({ title, low, high, min, max, unit = '°', ...row }: RangeRowProps) {
  const shownLow = low === undefined ? undefined : Math.max(low, min);
  const shownHigh = high === undefined ? undefined : Math.max(Math.min(high, max), shownLow ?? min);
  const isUnset = low === undefined || high === undefined;
  const limitText = (value: number | undefined) =>
    value === undefined ? '--' : withUnit(writeNumber(value, Number.isInteger(value) ? 0 : 1), unit);
  const bandPart = (begin: number, end: number) =>
    end > begin && <i style={{ flexGrow: (100 * (end - begin)) / (max - min) }} />;
  const scale = (
    <div className={styles.scale} data-unset={isUnset || undefined}>
      {bandPart(min, shownLow ?? min)}
      <span>{limitText(shownLow)}</span>
      {bandPart(shownLow ?? min, shownHigh ?? max)}
      <span>{limitText(shownHigh)}</span>
      {bandPart(shownHigh ?? max, max)}
    </div>
  );
  return <Row needsConnection {...row} title={title ?? scale} below={title && scale} />;
}
