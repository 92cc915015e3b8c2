import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import styles from './Description.module.css';

interface DescriptionProps {
  text?: string;
  /** Something else controls the value; `whyNot` says what. */
  isLocked?: boolean;
  whyNot?: string;
}

/** The note under a control: a text, collapsed to three lines, and why the control is locked. */
export const Description = observer(function Description({ text, isLocked, whyNot }: DescriptionProps) {
  if (!text && !isLocked) return null;
  return (
    <div className={styles.description}>
      {text && <Note key={text} text={text} />}
      {isLocked && (
        <p className={styles.lock}>
          <Icon name="qci-lock" size={22} />
          <span>{whyNot || translate('Locked by program')}</span>
        </p>
      )}
    </div>
  );
});

const Note = observer(function Note({ text }: { text: string }) {
  const [isOpen, setOpen] = useState(false);
  const [isLong, setLong] = useState(false);
  const note = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    if (isOpen) return;
    const resizeObserver = new ResizeObserver(([entry]) =>
      setLong(entry!.target.scrollHeight > entry!.target.clientHeight + 1),
    );
    resizeObserver.observe(note.current!);
    return () => resizeObserver.disconnect();
  }, [isOpen]);
  return (
    <div className={styles.note} data-open={isOpen || undefined} data-long={isLong || undefined}>
      <p ref={note}>{text}</p>
      {isLong && (
        <Button
          className={styles.toggle!}
          aria-label={translate(isOpen ? 'Collapse description' : 'Show full description')}
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
          data-testid="hint.expand"
        >
          <Icon name="forward" size={13} />
        </Button>
      )}
    </div>
  );
});
