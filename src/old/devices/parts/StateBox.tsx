import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Icon } from '../../../ui/icons/Icon';
import { textWidth } from '../../../ui/theme/textWidth';
import styles from './StateBox.module.css';
import { textOnState } from './textOnState';

interface StateBoxProps {
  state: string;
  colour: string;
  /** The text below the state. */
  caption?: string;
  /** A fault, shown as an icon that explains it. */
  alert?: { title: string; explain: () => void; id: string };
}

/** A state in large letters on its colour. The letters are dark if the colour is light. */
export const StateBox = observer(function StateBox({ state, colour, caption, alert }: StateBoxProps) {
  const width = textWidth(state || ' ', 700, 'Montserrat');
  return (
    <div className={styles.box} style={{ background: colour, color: textOnState(colour), '--width': width }}>
      <strong>{state}</strong>
      {caption}
      {alert && (
        <Button
          className={styles.alert!}
          aria-label={alert.title}
          onPress={() => alert.explain()}
          data-testid={alert.id}
        >
          <Icon name="alert" size={30} />
        </Button>
      )}
    </div>
  );
});
