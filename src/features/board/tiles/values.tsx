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
  /** A number is given with a point, or as people read it; "—" without one. */
  value: string | undefined;
  unit?: string;
  /** In pixels; smaller where the value would not fit. */
  size?: number;
  isCentred?: boolean;
}

/** The main thing on a tile: a large number with a small unit. It takes the width that it gets. */
export const ValueText = observer(function ValueText(props: ValueTextProps) {
  const { value, unit = '', size = 28, isCentred } = props;
  const isDegree = unit === '°' && value !== undefined;
  const shown = writeValue(value) + (isDegree ? unit : '');
  const shownUnit = value === undefined || isDegree ? '' : unit;
  const style = {
    '--size': `${size}px`,
    '--value': textWidth(shown),
    '--letters': shown.length,
    '--unit': textWidth(shownUnit),
  };
  return (
    <span className={styles.room} data-centred={isCentred || undefined} style={style}>
      <span className={styles.line}>
        <span className={styles.value}>{shown}</span>
        {shownUnit && <small className={styles.unit}>{shownUnit}</small>}
      </span>
    </span>
  );
});

/** A number as people read it; other texts stay. Without one it is "—". */
export const writeValue = (text: string | undefined): string => (text === undefined ? '—' : readableNumber(text));

interface ValueBlockProps extends ValueTextProps {
  caption?: string;
  /** What the caption means, where it is short. */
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

/** Parts of equal width side by side, or one above the other. */
export function ValueRow({ isVertical, children }: { isVertical?: boolean; children: ReactNode }): ReactNode {
  return (
    <div className={styles.row} data-vertical={isVertical || undefined}>
      {Children.toArray(children)}
    </div>
  );
}

/** What stands side by side below the status, in all the height that is left. */
export function FaceRow({ children }: { children: ReactNode }): ReactNode {
  return <div className={styles.face}>{children}</div>;
}

interface StatusFrameProps {
  /** The object's state in words, if nothing is said. */
  status?: string;
  /** Room that the status leaves at its end. */
  gap?: number;
  children?: ReactNode;
}

/** The state of the object in its colour, and the body below. */
export const StatusFrame = observer(function StatusFrame({ status, gap = 13, children }: StatusFrameProps) {
  const { object, width } = useTile();
  const text = status ?? objectStatus(object).label;
  const fitting = (width - 13 - gap) / textWidth(text, 700);
  const isLong = fitting < 11 * useTileTextScale();
  return (
    <div className={styles.frame}>
      <p
        className={styles.status}
        style={{ paddingRight: gap, '--fitting': `${fitting}px` }}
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

/** The readings that the catalog gives every tile of a type, in a row under the body. */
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
