import { observer } from 'mobx-react-lite';
import { Children, type ReactNode } from 'react';
import { liveNumber, tileMetricsOf } from '../../../core/catalog/binding/metrics';
import { objectStatus } from '../../../core/catalog/binding/status';
import { readableNumber } from '../../../core/texts/readableNumber';
import { textWidth } from '../../../ui/theme/textWidth';
import { useTileTextScale } from './look';
import { useTile } from './tile';
import styles from './values.module.css';

interface ValueTextProps {
  /** A number with a decimal point is localised; undefined shows "—". */
  value: string | undefined;
  unit?: string;
  /** In pixels; reduced if the value doesn't fit. */
  size?: number;
  isCentred?: boolean;
}

/** A tile's main value: a large number with a small unit. It shrinks to fit the width. */
export const ValueText = observer(function ValueText(props: ValueTextProps) {
  const { value, unit = '', size = 28, isCentred } = props;
  const isDegree = unit === '°' && value !== undefined;
  const shownValue = writeValue(value) + (isDegree ? unit : '');
  const shownUnit = value === undefined || isDegree ? '' : unit;
  const style = {
    '--size': `${size}px`,
    '--value': textWidth(shownValue),
    '--letters': shownValue.length,
    '--unit': textWidth(shownUnit),
  };
  return (
    <span className={styles.room} data-centred={isCentred || undefined} style={style}>
      <span className={styles.line}>
        <span className={styles.value}>{shownValue}</span>
        {shownUnit && <small className={styles.unit}>{shownUnit}</small>}
      </span>
    </span>
  );
});

/** Localises a number, and leaves other texts as they are; "—" for undefined. */
export const writeValue = (text: string | undefined): string => (text === undefined ? '—' : readableNumber(text));

interface ValueBlockProps extends ValueTextProps {
  caption?: string;
  /** The tooltip of a short caption. */
  hint?: string;
  id?: string;
}

/** A value with its caption below. */
export const ValueBlock = observer(function ValueBlock({ caption, hint, id, ...value }: ValueBlockProps) {
  return (
    <div className={styles.block} data-testid={id}>
      <ValueText {...value} />
      {caption && (
        <span className={styles.caption} style={{ '--width': textWidth(caption, 500) }} title={hint ?? caption}>
          {caption}
        </span>
      )}
    </div>
  );
});

/** Lays out its children in a row with equal widths, or in a column. */
export function ValueRow({ isVertical, children }: { isVertical?: boolean; children: ReactNode }): ReactNode {
  return (
    <div className={styles.row} data-vertical={isVertical || undefined}>
      {Children.toArray(children)}
    </div>
  );
}

/** The row below the status, which takes the remaining height. */
export function FaceRow({ children }: { children: ReactNode }): ReactNode {
  return <div className={styles.face}>{children}</div>;
}

interface StatusFrameProps {
  /** By default, the label of the object's state. */
  status?: string;
  /** The space after the status, in pixels. */
  gap?: number;
  children?: ReactNode;
}

/** The object's state, in its colour, with the body below. */
export const StatusFrame = observer(function StatusFrame({ status, gap = 13, children }: StatusFrameProps) {
  const { object, width } = useTile();
  const text = status ?? objectStatus(object).label;
  const fittingSize = (width - 13 - gap) / textWidth(text, 700);
  const isLong = fittingSize < 11 * useTileTextScale();
  return (
    <div className={styles.frame}>
      <p
        className={styles.status}
        style={{ paddingRight: gap, '--fitting': `${fittingSize}px` }}
        data-long={isLong || undefined}
        data-testid="tile.status"
      >
        <span>{text}</span>
      </p>
      <div className={styles.readings} data-testid="tile.readings.area">
        {children}
      </div>
    </div>
  );
});

/** Adds a row with the readings that the catalog lists for the object's type. */
export const MetricStrip = observer(function MetricStrip({ children }: { children: ReactNode }) {
  const { object } = useTile();
  const metrics = tileMetricsOf(object);
  if (!metrics.length) return children;
  return (
    <div className={styles.frame}>
      <div className={styles.readings}>{children}</div>
      <ul className={styles.strip}>
        {metrics.map(({ paths: [path], caption, precision = 1, unit = '' }) => {
          const value = liveNumber(object, path!)?.toFixed(precision);
          const text = `${caption} ${writeValue(value)} ${unit}`.trim();
          return (
            <li key={path} style={{ '--value': textWidth(text, 500) }} data-testid={`tile.metric.${path}`}>
              <span>{text}</span>
            </li>
          );
        })}
      </ul>
    </div>
  );
});
