import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { Button } from 'react-aria-components/Button';
import { Icon } from '../icons/Icon';
import { NavigatorContext } from '../navigation/page';
import { dragSideways } from './dragSideways';
import styles from './SwipeRow.module.css';

export interface SwipeAction {
  label: string;
  icon: string;
  isDestructive?: boolean;
  /** The button's background; grey if missing. */
  colour?: string;
  onPress: () => void;
  id?: string;
}

/** A row whose actions appear when it is swiped to the left or when they get the focus. */
export function SwipeRow({ actions, children }: { actions: readonly SwipeAction[]; children: ReactNode }) {
  const navigator = useContext(NavigatorContext);
  const swipedRow = useRef<HTMLDivElement>(null);
  const close = () => swipedRow.current?.scrollTo({ left: 0, behavior: 'smooth' });

  useEffect(() => {
    const closeWithPage = ({ target }: Event) => {
      const row = swipedRow.current!;
      if (target !== row && row.scrollLeft > 0 && (target as Node).contains(row)) close();
    };
    document.addEventListener('scroll', closeWithPage, { capture: true, passive: true });
    return () => document.removeEventListener('scroll', closeWithPage, { capture: true });
  }, []);

  return (
    <div ref={swipedRow} className={styles.row} data-sideways onPointerDownCapture={dragSideways}>
      <div className={styles.content}>{children}</div>
      <div className={styles.actions}>
        {actions.map(({ label, icon, isDestructive, colour, onPress, id }) => (
          <Button
            key={label}
            className={styles.action!}
            style={{ background: colour }}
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
        ))}
      </div>
    </div>
  );
}
