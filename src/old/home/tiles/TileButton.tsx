import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { HolderProps } from '../../../controls/old/showRecord';
import { ConnectionScope, useLock } from '../../../ui/rows/ConnectionScope';
import styles from './TileButton.module.css';

interface TileButtonProps extends HolderProps {
  label: string;
  /** For a toggle: whether it is on. Undefined for a button that only triggers an action. */
  isOn?: boolean;
  onPress: () => void;
  id: string;
}

/** The only button on an object's tile. While the controller is offline, it does nothing and says why. */
export const TileButton = observer(function TileButton(props: TileButtonProps) {
  return (
    <ConnectionScope isOnline={props.holder.record.connectionStatus !== 0} isOwnSystem={false}>
      <LockedButton {...props} />
    </ConnectionScope>
  );
});

const LockedButton = observer(function LockedButton({ label, isOn, onPress, id }: TileButtonProps) {
  const lock = useLock({ needsConnection: true });
  return (
    <Button
      className={styles.button!}
      aria-pressed={isOn}
      onPress={() => (lock ? lock.explain?.() : onPress())}
      data-testid={id}
    >
      {label}
    </Button>
  );
});
