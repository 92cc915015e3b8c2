import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Dialog, DialogTrigger } from 'react-aria-components/Dialog';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import styles from './Hint.module.css';
import { Popup } from './Popup';

interface HintProps {
  text: string;
  /** An underlined question in place of the small mark. */
  label?: string;
  id?: string;
}

/** Opens a short explanation on the spot; one is open at a time. */
export const Hint = observer(function Hint({ text, label, id }: HintProps) {
  const name = label ?? translate('Hint');
  return (
    <DialogTrigger>
      <Button className={label ? styles.question! : styles.mark!} aria-label={name} data-testid={id}>
        {label ?? <Icon name="info" size={25} />}
      </Button>
      {/* Taps pass by it, so that one on another hint opens that. */}
      <Popup placement="bottom" isNonModal>
        <Dialog className={styles.bubble!} aria-label={name}>
          {text}
        </Dialog>
      </Popup>
    </DialogTrigger>
  );
});
