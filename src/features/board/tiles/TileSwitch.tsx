import { observer } from 'mobx-react-lite';
import { Switch } from 'react-aria-components/Switch';
import { mayCommand } from '../../../controls/commands';
import { bindControl } from '../../../core/catalog/binding/controlBinding';
import type { ToggleControl } from '../../../core/catalog/controls';
import { useApp } from '../../../ui/appContext';
import { CommandOutline } from '../../../ui/motion/CommandOutline';
import { useTile } from './tile';
import styles from './TileSwitch.module.css';

interface TileSwitchProps {
  control: ToggleControl;
  label: string;
  isDisabled?: boolean;
  /** The end of the test id: "heating". */
  name: string;
}

/** A switch for one setting of the object, with a label below. */
export const TileSwitch = observer(function TileSwitch({ control, label, isDisabled, name }: TileSwitchProps) {
  const { object, commandId } = useTile();
  const { notices } = useApp();
  const binding = bindControl(object, control);
  return (
    <CommandOutline isAround isBusy={binding.isBusy} hasFailed={binding.hasFailed}>
      <Switch
        className={styles.switch!}
        isSelected={binding.value === true}
        isDisabled={isDisabled}
        onChange={(isOn) => mayCommand(object, notices, { control }) && binding.set(isOn)}
        data-testid={`${commandId}.${name}`}
      >
        <span className={styles.track} />
        <span className={styles.label}>{label}</span>
      </Switch>
    </CommandOutline>
  );
});
