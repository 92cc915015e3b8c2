import { type ReactNode, useContext, useEffect, useLayoutEffect, useRef } from 'react';
import { Button } from 'react-aria-components/Button';
import { Icon } from '../icons/Icon';
import { NavigatorContext } from '../navigation/page';
import { textOn } from '../theme/colours';
import { dragSideways } from './dragSideways';
import styles from './SwipeRow.module.css';

export interface SwipeAction {
  label: string;
  icon: string;
  isDestructive?: boolean;
  /** The button's background, "#RRGGBB"; grey if missing. */
  colour?: string;
  onPress: () => void;
  id?: string;
}

interface SwipeRowProps {
  /** Appear when the row is swiped to the left. */
  actions: readonly SwipeAction[];
  /** Appear when the row is swiped to the right. */
  startActions?: readonly SwipeAction[];
  /** Whether the sides take 40 % and 20 % of the row, as for two actions and one, instead of a half each. */
  isNarrow?: boolean;
  /** Tells screen readers what the actions before the row are about. */
  label?: string;
  children: ReactNode;
}

/** A row whose actions appear when it is swiped or when they get the focus. */
export function SwipeRow({ actions, startActions = [], isNarrow, label, children }: SwipeRowProps) {
  const navigator = useContext(NavigatorContext);
  const swipedRow = useRef<HTMLDivElement>(null);
  const startPane = useRef<HTMLDivElement>(null);
  /** The scroll position that hides all actions. */
  const closedPosition = () => startPane.current?.offsetWidth ?? 0;
  const close = () => swipedRow.current?.scrollTo({ left: closedPosition(), behavior: 'smooth' });

  const hasStartActions = startActions.length > 0;
  const lastPosition = useRef(0);
  useLayoutEffect(() => {
    // A row that changes its place in a list loses its scroll position, without a scroll event. A row that was never
    // laid out has none, and reading it would force a layout.
    if (hasStartActions && lastPosition.current) swipedRow.current!.scrollLeft ||= lastPosition.current;
  });

  useLayoutEffect(() => {
    if (!hasStartActions) return;
    let width = 0;
    // A hidden page has no width, and resets the scroll position.
    const observer = new ResizeObserver(() => {
      if (width !== closedPosition()) swipedRow.current!.scrollLeft = width = closedPosition();
    });
    observer.observe(swipedRow.current!);
    return () => observer.disconnect();
  }, [hasStartActions]);

  useEffect(() => {
    // When the page scrolls, or when the user touches another row, for example to open its actions.
    const closeForOthers = ({ target, type }: Event) => {
      const row = swipedRow.current!;
      const isOther =
        type === 'scroll'
          ? target !== row && (target as Node).contains(row)
          : !row.contains(target as Node) && (target as Element).closest('[data-sideways]');
      if (isOther && Math.abs(row.scrollLeft - closedPosition()) > 1) close();
    };
    const options = { capture: true, passive: true };
    document.addEventListener('scroll', closeForOthers, options);
    document.addEventListener('pointerdown', closeForOthers, options);
    return () => {
      document.removeEventListener('scroll', closeForOthers, options);
      document.removeEventListener('pointerdown', closeForOthers, options);
    };
  }, []);

  const actionButton = ({ label, icon, isDestructive, colour, onPress, id }: SwipeAction) => (
    <Button
      key={label}
      className={styles.action!}
      style={colour ? { background: colour, color: textOn(colour) } : {}}
      aria-label={label}
      onPress={() => {
        close();
        // A second tap would open this row, or the next one if the action removes this one.
        navigator?.countContentChange();
        onPress();
      }}
      data-destructive={isDestructive || undefined}
      data-testid={id}
    >
      <Icon name={icon} />
    </Button>
  );
  return (
    // The outer element keeps the line between two rows in its place.
    <div role={label && 'group'} aria-label={label}>
      <div
        ref={swipedRow}
        className={styles.row}
        data-narrow={isNarrow || undefined}
        data-sideways
        onPointerDownCapture={dragSideways}
        onScroll={({ currentTarget }) => (lastPosition.current = currentTarget.scrollLeft)}
      >
        {hasStartActions && (
          <div ref={startPane} className={styles.startActions}>
            {startActions.map(actionButton)}
          </div>
        )}
        <div className={styles.content}>{children}</div>
        {actions.length > 0 && <div className={styles.actions}>{actions.map(actionButton)}</div>}
      </div>
    </div>
  );
}
