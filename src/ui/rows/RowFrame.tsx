import { type ReactNode, useId } from 'react';
import { Button } from 'react-aria-components/Button';
import { type Help } from '../basics/explain';
import { HelpButton } from '../basics/HelpButton';
import { Icon } from '../icons/Icon';
import styles from './RowFrame.module.css';

export interface RowContent {
  title: ReactNode;
  /** Shown at the end of the line, or below a title that leaves no room for it. */
  value?: ReactNode;
  /** An icon's name, or a view. */
  leading?: ReactNode;
  trailing?: ReactNode;
  /** A grey note under the row. */
  description?: ReactNode;
  below?: ReactNode;
  help?: Help;
  /** Makes the title blue like a link, for a row that acts. */
  isAction?: boolean;
  /** Makes the title red, for what can't be undone. */
  isDestructive?: boolean;
  /** The minimum height, in rows. */
  height?: number;
}

interface RowFrameProps extends RowContent {
  titleId?: string;
  isDimmed?: boolean;
  /** Disables all controls but the row's own button. */
  isInert?: boolean;
  onPress?: () => void;
  /** For a row that is a toggle button. */
  isSelected?: boolean;
  hasChevron?: boolean;
  id?: string;
}

/** The common layout of all rows. A row that can be pressed has a button over its whole area, below its controls. */
export function RowFrame(props: RowFrameProps) {
  const { title, value, leading, trailing, description, below, help, isAction, isDestructive, height = 1 } = props;
  const { isDimmed, isInert, onPress, isSelected, hasChevron, id } = props;
  const ownId = useId();
  const titleId = props.titleId ?? ownId;
  const valueId = useId();
  const belowId = useId();
  // The row's button already has these texts as its name.
  const isHidden = !!onPress || undefined;
  const hasValue = value != null && value !== false && value !== '';
  return (
    <div
      className={styles.row}
      style={{ '--height': height }}
      data-dimmed={isDimmed || undefined}
      data-testid={onPress ? undefined : id}
    >
      {onPress && (
        <Button
          className={styles.press!}
          aria-labelledby={hasValue ? `${titleId} ${valueId}` : titleId}
          aria-describedby={below ? belowId : undefined}
          aria-disabled={isDimmed ?? false}
          aria-pressed={isSelected}
          onPress={onPress}
          data-testid={id}
        />
      )}
      <div className={styles.content} inert={isInert}>
        {leading && (
          <div className={styles.leading}>{typeof leading === 'string' ? <Icon name={leading} /> : leading}</div>
        )}
        <div className={styles.middle}>
          <div className={styles.line}>
            <div
              className={styles.title}
              data-action={isAction || undefined}
              data-destructive={isDestructive || undefined}
            >
              <span id={titleId} aria-hidden={isHidden}>
                {title}
              </span>
              {help && <HelpButton help={help} />}
            </div>
            {hasValue && (
              <div className={styles.value} id={valueId} aria-hidden={isHidden}>
                {value}
              </div>
            )}
          </div>
          {below && (
            <div className={styles.below} id={belowId}>
              {below}
            </div>
          )}
          {description && <div className={styles.description}>{description}</div>}
        </div>
        {(trailing || hasChevron) && (
          <div className={styles.end}>
            {trailing && <div className={styles.trailing}>{trailing}</div>}
            {hasChevron && (
              <div className={styles.chevron}>
                <Icon name="forward" size={20} />
              </div>
            )}
          </div>
        )}
      </div>
    </div>
  );
}
