import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { bind } from '../../../../core/bound';
import { readJsonPath } from '../../../../core/json/read';
import { alwaysOn, circuitKind, hasPumpModes, pumpModes, pumpOverrunText } from '../../../../core/model/old/circuits';
import { hasFeature, isFirmwareAtLeast } from '../../../../core/model/old/controller';
import { kindCodeOf } from '../../../../core/model/old/kinds';
import { controlTypes, settingOf } from '../../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../../core/model/old/records/objectRecord';
import { noControlRecord, pumpDeviceOf } from '../../../../core/model/old/records/parse';
import { bindPumpTime, changeProgramme } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { TimedChoice } from '../../../../ui/choices/TimedChoice';
import { useNavigator } from '../../../../ui/navigation/page';
import { NumberRow } from '../../../../ui/rows/NumberRow';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { DeviceRow, isRealDevice } from '../../parts/DeviceRow';
import { NamedRow } from '../../parts/NamedRow';
import { NumberSetting, SwitchSetting } from '../../parts/SettingRows';
import { SettingsPage } from '../../parts/SettingsPage';
import { Warning } from '../../parts/Warning';

const voltageAdapter = 1481;

/** The pump of a circuit: the device that controls it, its overrun, and the protection against getting stuck. */
export const PumpSection = observer(function PumpSection({ holder }: HolderProps) {
  const { record } = holder;
  if (!hasPumpOfItsOwn(record)) return null;
  const kind = circuitKind(record);
  const pump = pumpDeviceOf(record);
  const needsPump = kind === 'boiler' || kind === 'mixing' || controlTypeOf(record) === controlTypes.pumpAndValve;
  const isStopped = settingOf(record, 'flags.pump_active_always') === false;
  const title = translate('Pump settings');
  return (
    <Section title={title} help={{ title, text: translate('pump.about') }} look="card">
      {kind === 'mixing' && isRealDevice(pump) && isStopped && <Warning text={translate('pump.mixingWarning')} />}
      <DeviceRow
        holder={holder}
        title={translate('Pump Controller')}
        device="pump_device"
        list="list_3x_automatic_device_objects_for_pump"
        specialChoices={needsPump ? undefined : [noControlRecord()]}
      />
      {isRealDevice(pump) && <PumpRows holder={holder} pump={pump} />}
    </Section>
  );
});

/** The settings of a pump, once a device for it has been chosen. */
const PumpRows = observer(function PumpRows({ holder, pump }: HolderProps & { pump: ObjectRecord }) {
  const { record } = holder;
  const canInvert = hasFeature(record, 'extendedCircuits') && hasFeature(record, 'inversePump');
  return (
    <>
      {canInvert && kindCodeOf(pump) !== voltageAdapter && (
        <SwitchSetting holder={holder} title={translate('Инверсный режим')} setting="pump_inverse_mode" />
      )}
      {canRunOn(record) && <PumpOverrunRow holder={holder} />}
      <SwitchSetting holder={holder} title={translate('Antistuck')} setting="flags.pump_antijam" />
      {settingOf(record, 'flags.pump_antijam') && (
        <>
          <NumberSetting
            holder={holder}
            title={translate('Antistuck period')}
            setting="pump_antijam.period_hours"
            range={{ min: 1, max: 9999, step: 12, unit: translate('hours') }}
          />
          <NumberSetting
            holder={holder}
            title={translate('Antistuck turn on time')}
            setting="pump_antijam.active_seconds"
            range={{ min: 1, max: 9999, step: 10, unit: translate('sec') }}
          />
        </>
      )}
    </>
  );
});

const controlTypeOf = (circuit: ObjectRecord) => settingOf(circuit, 'control_devices_settings.control_type');

/** Whether a circuit has a pump. Direct circuits and hot water can work with a valve alone. */
function hasPumpOfItsOwn(circuit: ObjectRecord): boolean {
  const kind = circuitKind(circuit);
  if (kind === 'boiler' || kind === 'mixing') return true;
  const controlType = controlTypeOf(circuit);
  const drivesPump = controlType === controlTypes.pump || controlType === controlTypes.pumpAndValve;
  return kind !== undefined && (drivesPump || !hasFeature(circuit, 'heatRequests'));
}

function canRunOn(circuit: ObjectRecord): boolean {
  const kind = circuitKind(circuit);
  if (kind === 'boiler') return true;
  if (kind === 'mixing' || !hasFeature(circuit, 'heatRequests')) return false;
  if (isFirmwareAtLeast(circuit, '2.0.0')) return true;
  return kind === 'hotWater' && controlTypeOf(circuit) !== controlTypes.pump;
}

export const PumpOverrunRow = observer(function PumpOverrunRow({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  return (
    <Row
      title={translate('Pump overrun')}
      value={pumpOverrunText(record)}
      onPress={() => void navigator.push(hasPumpModes(record) ? PumpModePage : PumpTimePage, { holder })}
      id="programme.pumpOverrun"
    />
  );
});

const PumpModePage = observer(function PumpModePage({ holder }: HolderProps) {
  const { record } = holder;
  const mode = settingOf(record, 'pump_mode');
  const seconds = settingOf(record, 'pump_runout_seconds');
  const [fullMinutes, extraSeconds] = [Math.floor(seconds / 60), seconds % 60];
  const setOverrun = (newMode: number, newSeconds: number) => {
    changeProgramme(holder, { pump_mode: newMode });
    changeProgramme(holder, { pump_runout_seconds: newSeconds });
  };
  const title = translate('Pump overrun');
  const [minuteUnit, secondUnit] = [translate('min'), translate('sec')];
  return (
    <SettingsPage title={title}>
      <Section look="card">
        <NamedRow
          title={translate('Режим работы')}
          names={pumpModes.map((name) => translate(name))}
          bound={bind(
            () => mode,
            (newMode) => setOverrun(newMode, seconds),
          )}
          id="pump.mode"
        />
        <NumberRow
          title={`${title} ${minuteUnit}`}
          range={{ min: 0, max: 165, step: 1, unit: minuteUnit }}
          bound={bind(
            () => fullMinutes,
            (minutes) => setOverrun(mode, minutes * 60 + extraSeconds),
          )}
          id="pump.minutes"
        />
        <NumberRow
          title={`${title} ${secondUnit}`}
          range={{ min: 0, max: 59, step: 1, unit: secondUnit }}
          bound={bind(
            () => extraSeconds,
            (newExtraSeconds) => setOverrun(mode, fullMinutes * 60 + newExtraSeconds),
          )}
          id="pump.seconds"
        />
      </Section>
    </SettingsPage>
  );
});

const PumpTimePage = observer(function PumpTimePage({ holder }: HolderProps) {
  const title = translate('Pump overrun');
  const storedSeconds = readJsonPath(['config', 'pump_runout_seconds'], holder.record.json, 'integer');
  return (
    <SettingsPage title={title}>
      <Section look="card">
        <TimedChoice
          bound={bindPumpTime(holder)}
          fixedOptions={[{ value: alwaysOn, label: translate(pumpModes[0]) }]}
          label={(seconds) => (seconds === undefined ? title : `${title} ${seconds} ${translate('sec')}`)}
          initialSeconds={storedSeconds === alwaysOn ? undefined : storedSeconds}
          max={9999}
          step={30}
        />
      </Section>
    </SettingsPage>
  );
});
