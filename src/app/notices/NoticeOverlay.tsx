import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import type { Foreground } from '../../core/api/foreground';
import type { Notices } from '../../core/notices';
import { Icon } from '../../ui/icons/Icon';
import styles from './NoticeOverlay.module.css';

const slideDuration = 240;
const maxTextLength = 5000;
/** Taps are ignored this long after a change: the second one of a double tap on "Save" would close the notice unread. */
const doubleTapTime = 500;

/** Truncates texts from a server: a very long one would take too long to lay out. */
const truncate = (text: string) => (text.length > maxTextLength ? `${text.slice(0, maxTextLength)}…` : text);

interface NoticeOverlayProps {
  notices: Notices;
  foreground: Pick<Foreground, 'isActive'>;
}

/** Shows the current notice above all pages. It doesn't expire while the app is in the background. */
export const NoticeOverlay = observer(function NoticeOverlay({ notices, foreground }: NoticeOverlayProps) {
  const { current } = notices;
  const { isActive } = foreground;
  const [shownNotice, setShownNotice] = useState(current);
  const [isOpen, setIsOpen] = useState(false);
  const changedAt = useRef(0);
  if (current && current !== shownNotice) {
    setShownNotice(current);
    setIsOpen(false);
  }

  useEffect(() => {
    changedAt.current = performance.now();
    if (isOpen || !isActive) return;
    // The old notice is removed once it has slid out.
    const timer = current
      ? setTimeout(() => notices.hide(), current.seconds * 1000)
      : setTimeout(() => setShownNotice(undefined), slideDuration);
    return () => clearTimeout(timer);
  }, [notices, current, isOpen, isActive]);

  const details = shownNotice?.details?.trim();
  const onTap = () => {
    if (performance.now() - changedAt.current < doubleTapTime) return;
    if (details && !isOpen) return setIsOpen(true);
    setIsOpen(false);
    notices.hide();
    shownNotice?.onTap?.();
  };
  return (
    <div className={styles.place} role="status" data-react-aria-top-layer>
      <button
        className={styles.notice}
        data-tone={shownNotice?.tone}
        data-shown={current !== undefined || undefined}
        aria-expanded={details ? isOpen : undefined}
        onClick={onTap}
      >
        {shownNotice && (
          <span className={styles.title}>
            {truncate(shownNotice.title)}
            {details && <Icon name={isOpen ? 'up' : 'down'} size={16} />}
          </span>
        )}
        {details && isOpen && <span className={styles.details}>{truncate(details)}</span>}
      </button>
    </div>
  );
});
