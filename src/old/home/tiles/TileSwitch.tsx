import { observer } from 'mobx-react-lite';
import { Switch } from 'react-aria-components/Switch';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { Bound } from '../../../core/bound';
import { ConnectionScope, useLock } from '../../../ui/rows/ConnectionScope';
import styles from './TileSwitch.module.css';

interface TileSwitchProps extends HolderProps {
  bound: Bound<boolean>;
  id: string;
}

/** The switch on a device's tile. While the controller is offline, it doesn't move and says why. */
export const TileSwitch = observer(function TileSwitch(props: TileSwitchProps) {
  return (
    <ConnectionScope isOnline={props.holder.record.connectionStatus === 1} isOwnSystem>
      <LockedSwitch {...props} />
    </ConnectionScope>
  );
});

const LockedSwitch = observer(function LockedSwitch({ holder, bound, id }: TileSwitchProps) {
  const lock = useLock({ needsConnection: true });
  return (
    <Switch
      className={styles.switch!}
      aria-label={holder.name}
      isSelected={bound.value ?? false}
      onChange={(isOn) => (lock ? lock.explain?.() : bound.set(isOn))}
      data-testid={id}
    >
      <span className={styles.track} />
    </Switch>
  );
});
