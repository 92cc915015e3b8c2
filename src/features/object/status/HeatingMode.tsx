import { observer } from 'mobx-react-lite';
import { type RefObject, useImperativeHandle, useRef, useState } from 'react';
import { ModeOptions } from '../../../controls/modes/ModeOptions';
import { SetpointStepper } from '../../../controls/stepping/SetpointStepper';
import { useStepping } from '../../../controls/stepping/useStepping';
import { adapted, type Bound } from '../../../core/bound';
import { bindControl } from '../../../core/catalog/binding/controlBinding';
import { numberAt } from '../../../core/catalog/binding/metrics';
import { availableModes, modeControlOf, modeName, setsGlobalMode } from '../../../core/catalog/binding/modes';
import { presetControl } from '../../../core/catalog/binding/setpoint';
import { canDecide } from '../../../core/catalog/binding/values';
import type { ModeControl, NumberControl } from '../../../core/catalog/controls';
import { economyMode } from '../../../core/model/workingModes';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { translate } from '../../../core/texts/translate';
import { Description } from '../../../ui/fields/Description';
import { localBound } from '../../../ui/fields/localBound';
import { Section } from '../../../ui/rows/Section';
import styles from './HeatingMode.module.css';

/** The working mode of a heating programme or circuit, and the target temperature of that mode. */
export const HeatingMode = observer(function HeatingMode({ object }: { object: CloudObject }) {
  const control = modeControlOf(object);
  // The mode that the user has tapped, until it is sent.
  const [pickedMode] = useState(() => localBound<number | undefined>(undefined));
  const sendStep = useRef<() => void>(null);
  if (!control) return null;
  const binding = bindControl(object, control);
  const mode = numberAt(object, control.path);
  // While the mode loads, another one's temperature reserves the space.
  const presetMode = mode ?? (object.areSettingsLoaded ? undefined : economyMode);
  const preset = setsGlobalMode(control) && presetMode ? presetControl(object, presetMode) : undefined;
  const pick = (newMode: number | undefined) => {
    sendStep.current?.();
    pickedMode.set(newMode);
  };
  const isModeActive = () =>
    pickedMode.value === undefined && !binding.isBusy && object.storedValueAt(control.path) === mode;
  return (
    <div className={styles.mode} data-testid="object.working-mode">
      <Section look="card" title={translate('Heating mode')}>
        <Modes object={object} control={control} binding={binding} onPick={pick} />
        {preset && (
          <Setpoint
            key={preset.path}
            object={object}
            control={preset}
            mode={modeName(object, mode)}
            isModeActive={isModeActive}
            sendStep={sendStep}
          />
        )}
      </Section>
    </div>
  );
});

interface ModesProps {
  object: CloudObject;
  control: ModeControl;
  binding: Bound<number>;
  onPick: (mode: number | undefined) => void;
}

/** The available modes, and why they can't be changed. */
const Modes = observer(function Modes({ object, control, binding, onPick }: ModesProps) {
  const areModesKnown = canDecide(object, control.options);
  const lock = binding.whyNot ?? (object.isBlocked ? catalogText('app.lockedByProgram') : undefined);
  return (
    <div>
      {/* Reserves the space until the available modes are known. */}
      <div style={{ visibility: areModesKnown ? undefined : 'hidden' }}>
        <ModeOptions
          bound={binding}
          options={areModesKnown ? availableModes(object, control) : control.options}
          id={control.id}
          label={translate('Heating mode')}
          onPick={onPick}
        />
      </div>
      {lock && (
        <div className={styles.lock}>
          <Description isLocked whyNot={lock} />
        </div>
      )}
    </div>
  );
});

interface SetpointProps {
  object: CloudObject;
  control: NumberControl;
  mode: string | undefined;
  /** Whether the mode is still active, and no other one was tapped. */
  isModeActive: () => boolean;
  /** Set by the stepper: sends its pending steps, before another mode is sent. */
  sendStep: RefObject<(() => void) | null>;
}

const Setpoint = observer(function Setpoint({ object, control, mode, isModeActive, sendStep }: SetpointProps) {
  const binding = bindControl(object, control);
  const bound = adapted(binding, {
    get isEnabled() {
      return binding.isEnabled && isModeActive();
    },
  });
  // Long enough for slow taps, since a running command locks the stepper.
  const stepping = useStepping(bound, { range: control, step: 'account', pause: 2000 });
  useImperativeHandle(sendStep, () => () => stepping.flush(), [stepping]);
  const isKnown = bound.value !== undefined;
  if (!isKnown && object.areSettingsLoaded) return null;
  return (
    <div className={styles.setpoint} style={{ visibility: isKnown ? undefined : 'hidden' }}>
      <div>
        <h3 className={styles.title}>{translate('Setpoint_onLegend')}</h3>
        <p className={styles.note}>{mode ? translate('for mode', mode) : '—'}</p>
      </div>
      <SetpointStepper stepping={stepping} id="control.setpoint" />
    </div>
  );
});
