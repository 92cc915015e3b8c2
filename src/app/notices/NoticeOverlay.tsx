import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { Foreground } from '../../core/api/foreground';
import type { Notices } from '../../core/notices';
import { Icon } from '../../ui/icons/Icon';
import styles from './NoticeOverlay.module.css';

const slideDuration = 240;

/** Truncates texts from a server: a very long one would take too long to lay out. */
const truncate = (text: string) => (text.length > 5000 ? `${text.slice(0, 5000)}…` : text);

interface NoticeOverlayProps {
  notices: Notices;
  foreground: Pick<Foreground, 'isActive'>;
}

/** Shows the current notice above all pages. It doesn't expire while the app is in the background. */
export const NoticeOverlay = observer(function NoticeOverlay({ notices, foreground }: NoticeOverlayProps) {
  const { current } = notices;
  const { isActive } = foreground;
  const [shown, setShown] = useState(current);
  const [isOpen, setIsOpen] = useState(false);
  if (current && current !== shown) {
    setShown(current);
    setIsOpen(false);
  }

  useEffect(() => {
    if (isOpen || !isActive) return;
    // The old notice is removed once it has slid out.
    const timer = current
      ? setTimeout(() => notices.hide(), current.seconds * 1000)
      : setTimeout(() => setShown(undefined), slideDuration);
    return () => clearTimeout(timer);
  }, [notices, current, isOpen, isActive]);

  const details = shown?.details?.trim();
  const onTap = () => {
    if (details && !isOpen) return setIsOpen(true);
    setIsOpen(false);
    notices.hide();
    shown?.onTap?.();
  };
  return (
    <div className={styles.place} role="status" data-react-aria-top-layer>
      <button
        className={styles.notice}
        data-tone={shown?.tone}
        data-shown={current !== undefined || undefined}
        aria-expanded={details ? isOpen : undefined}
        onClick={onTap}
      >
        {shown && (
          <span className={styles.title}>
            {truncate(shown.title)}
            {details && <Icon name={isOpen ? 'up' : 'down'} size={16} />}
          </span>
        )}
        {details && isOpen && <span className={styles.details}>{truncate(details)}</span>}
      </button>
    </div>
  );
});
