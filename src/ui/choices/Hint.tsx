import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { Dialog, DialogTrigger } from 'react-aria-components/Dialog';
import { Icon } from '../icons/Icon';
import styles from './Hint.module.css';
import { Popup } from './Popup';

interface HintProps {
  text: string;
  /** The text of the button, which is an info icon without it. */
  children?: ReactNode;
  id?: string;
}

/** Opens a short explanation in a popup; only one is open at a time. */
export function Hint({ text, children, id }: HintProps) {
  return (
    <DialogTrigger>
      <Button
        className={children ? styles.label! : styles.mark!}
        aria-label={children ? undefined : text}
        data-testid={id}
      >
        {children ?? <Icon name="info" size={25} />}
      </Button>
      {/* Non-modal, so that a tap on another hint opens that one. */}
      <Popup placement="bottom" isNonModal>
        <Dialog className={styles.bubble!}>{text}</Dialog>
      </Popup>
    </DialogTrigger>
  );
}
