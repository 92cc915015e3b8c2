import { observer } from 'mobx-react-lite';
import { bindControl } from '../core/catalog/binding/controlBinding';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { tileControls, type ToggleControl } from '../core/catalog/controls';
import type { CloudObject } from '../core/objects/cloudObject';
import { catalogText } from '../core/texts/catalogTexts';
import { useApp } from '../ui/appContext';
import { RoundAction } from './RoundAction';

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
export const PowerSwitch = observer(function PowerSwitch({ object, size, id }: PowerSwitchProps) {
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
    <RoundAction
      icon={isLocked ? 'qci-lock' : 'qelvo-icon-power-off'}
      label={catalogText(isOn ? 'app.turnOff' : 'app.turnOn')}
      isSelected={isOn}
      isBusy={binding.isBusy}
      isDisabled={!canPress}
      onPress={toggle}
      size={size}
      id={id ?? `object.${object.id}.power`}
    />
  );
});
