import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Icon } from '../../../ui/icons/Icon';
import { CommandOutline } from '../../../ui/motion/CommandOutline';
import { useTile } from './tile';
import styles from './TileAction.module.css';

interface TileActionProps {
  icon: string;
  label: string;
  colour: 'accent' | 'good' | 'bad' | 'idle';
  isBusy: boolean;
  hasFailed: boolean;
  /** The end of the test id: "toggle". */
  name: string;
  onPress: () => void;
}

/** A coloured icon button on a tile. */
export const TileAction = observer(function TileAction(props: TileActionProps) {
  const { icon, label, colour, isBusy, hasFailed, name, onPress } = props;
  const { commandId } = useTile();
  return (
    <div className={styles.frame}>
      <CommandOutline isAround isBusy={isBusy} hasFailed={hasFailed}>
        <Button
          className={`${styles.button} ${styles[colour]}`}
          onPress={onPress}
          aria-label={label}
          data-testid={`${commandId}.${name}`}
        >
          <Icon name={icon} size={16} />
        </Button>
      </CommandOutline>
    </div>
  );
});
