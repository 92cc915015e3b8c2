import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { bindControl } from '../core/catalog/binding/controlBinding';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { tileControls, type ToggleControl } from '../core/catalog/controls';
import type { CloudObject } from '../core/objects/cloudObject';
import { catalogText } from '../core/texts/catalogTexts';
import { useApp } from '../ui/appContext';
import { Spinner } from '../ui/basics/Spinner';
import { Icon } from '../ui/icons/Icon';
import styles from './PowerSwitch.module.css';

interface PowerSwitchProps {
  object: CloudObject;
  /** In pixels. */
  size?: number;
  id?: string;
}

/** The control that turns an object on and off, if its type has one. */
export const powerControl = (object: CloudObject): ToggleControl | undefined =>
  catalogIfLoaded()
    ?.view(object.type, tileControls)
    .find((control) => control.kind === 'toggle');

/** Turns an object on or off. While a programme controls the object, a tap only says so. */
export const PowerSwitch = observer(function PowerSwitch({ object, size = 50, id }: PowerSwitchProps) {
  const { notices } = useApp();
  const control = powerControl(object);
  if (!control) return null;
  const binding = bindControl(object, control);
  const isOn = binding.value === true;
  const isLocked = object.isBlocked || object.isPathLocked(control.path);
  const isReady = object.isControllable && Number(object.valueAt('state.status')) > 0;
  const canPress = binding.isBusy || (isReady && (isLocked || binding.isEnabled));
  const toggle = () => {
    if (isLocked) notices.show({ title: catalogText('app.lockedByProgram'), tone: 'neutral' });
    else binding.set(!isOn);
  };
  return (
    <Button
      className={styles.switch!}
      style={{ '--button': `${size}px` }}
      onPress={toggle}
      isPending={binding.isBusy}
      isDisabled={!canPress}
      aria-label={catalogText(isOn ? 'app.turnOff' : 'app.turnOn')}
      data-selected={isOn || undefined}
      data-testid={id ?? `object.${object.id}.power`}
    >
      <Icon name={isLocked ? 'qci-lock' : 'qelvo-icon-power-off'} size={size * 0.44} />
      {binding.isBusy && (
        <span className={styles.progress}>
          <Spinner size={size * 0.8} />
        </span>
      )}
    </Button>
  );
});
