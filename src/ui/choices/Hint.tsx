import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { Dialog, DialogTrigger } from 'react-aria-components/Dialog';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import styles from './Hint.module.css';
import { Popup } from './Popup';

interface HintProps {
  text: string;
  /** An underlined text in place of the info icon. */
  label?: string;
  /** Shown instead of the underlined text. */
  children?: ReactNode;
  /** What screen readers call the icon. */
  name?: string;
  id?: string;
}

/** Opens a short explanation in a popup; only one is open at a time. */
export const Hint = observer(function Hint(props: HintProps) {
  const { text, label, name = label ?? translate('Hint'), children, id } = props;
  return (
    <DialogTrigger>
      <Button className={label ? styles.question! : styles.mark!} aria-label={name} data-testid={id}>
        {children ?? label ?? <Icon name="info" size={25} />}
      </Button>
      {/* Non-modal, so that a tap on another hint opens that one. */}
      <Popup placement="bottom" isNonModal>
        <Dialog className={styles.bubble!} aria-label={name}>
          {text}
        </Dialog>
      </Popup>
    </DialogTrigger>
  );
});
