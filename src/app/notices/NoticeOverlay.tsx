import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { Foreground } from '../../core/api/foreground';
import type { Notices } from '../../core/notices';
import { Icon } from '../../ui/icons/Icon';
import styles from './NoticeOverlay.module.css';

const slide = 240;

/** A server can send any amount of text, and to lay all of it out takes long. */
const beginningOf = (text: string) => (text.length > 5000 ? `${text.slice(0, 5000)}…` : text);

interface NoticeOverlayProps {
  notices: Notices;
  foreground: Pick<Foreground, 'isActive'>;
}

/** Shows the one short message over whatever is open. Its time runs only while it can be seen. */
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
    // What has slid out is forgotten.
    const timer = current
      ? setTimeout(() => notices.hide(), current.seconds * 1000)
      : setTimeout(() => setShown(undefined), slide);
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
            {beginningOf(shown.title)}
            {details && <Icon name={isOpen ? 'up' : 'down'} size={16} />}
          </span>
        )}
        {details && isOpen && <span className={styles.details}>{beginningOf(details)}</span>}
      </button>
    </div>
  );
});
