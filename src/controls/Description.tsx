import { useLayoutEffect, useRef, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../core/texts/translate';
import { Icon } from '../ui/icons/Icon';
import styles from './settings.module.css';

/** The note under a control. Of a long one three lines show until it is opened. */
export function Description({ text }: { text: string }) {
  const shown = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [isLong, setLong] = useState(false);

  useLayoutEffect(() => {
    const element = shown.current!;
    const measure = () => {
      if (!isOpen) setLong(element.scrollHeight > element.clientHeight + 1);
    };
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [text, isOpen]);

  return (
    <span className={styles.note}>
      <span ref={shown} className={isOpen ? undefined : styles.clamped}>
        {text}
      </span>
      {isLong && (
        <Button
          className={styles.expand!}
          aria-label={translate(isOpen ? 'Collapse description' : 'Show full description')}
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
          data-testid="hint.expand"
        >
          <Icon name={isOpen ? 'up' : 'down'} size={17} />
        </Button>
      )}
    </span>
  );
}
