import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { bind } from '../../../../core/bound';
import { circuitKind, hasModeRules } from '../../../../core/model/old/circuits';
import { isFirmwareAtLeast } from '../../../../core/model/old/controller';
import { controlTypeNames } from '../../../../core/model/old/heatingProgramme';
import { classicProgramme, isKind } from '../../../../core/model/old/kinds';
import { controlTypes, deviceOf, settingOf } from '../../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../../core/model/old/records/objectRecord';
import { controlDeviceOf, noControlRecord, pumpDeviceOf } from '../../../../core/model/old/records/parse';
import { bindDevice } from '../../../../core/objects/old/deviceSetting';
import { holderOf, type ObjectHolder } from '../../../../core/objects/old/objectHolder';
import { changeProgramme } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { useHub } from '../../../../ui/appContext';
import { NumberRow } from '../../../../ui/rows/NumberRow';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { SwitchRow } from '../../../../ui/rows/SwitchRow';
import { DeviceRow, isRealDevice, isRelay } from '../../parts/DeviceRow';
import { NamedRow } from '../../parts/NamedRow';
import { NamedSetting, NumberSetting, SwitchSetting } from '../../parts/SettingRows';
import { Warning } from '../../parts/Warning';

/** Chooses the device that regulates a direct circuit or hot water: a pump, a valve, or both. */
export const ControlTypeSections = observer(function ControlTypeSections({ holder }: HolderProps) {
  const { record } = holder;
  const kind = circuitKind(record);
  if (!hasModeRules(record) || (kind !== 'hotWater' && kind !== 'direct')) return null;
  const type = settingOf(record, 'control_devices_settings.control_type');
  const hasRelay =
    isRelay(controlDeviceOf(record)) ||
    (isRelay(pumpDeviceOf(record)) && (type === controlTypes.pump || type === controlTypes.pumpAndValve));
  return (
    <>
      <Section title={translate('Тип устройства управления')} look="card">
        <NamedRow
          title={translate('Тип управления')}
          names={controlTypeNames(record)}
          bound={bind(
            () => type,
            (next) => setControlType(holder, next),
          )}
          id="programme.controlType"
        />
        <RegulationRows holder={holder} hasRelay={hasRelay} />
      </Section>
      {(type === controlTypes.valve || type === controlTypes.pumpAndValve) && <ValveSection holder={holder} />}
    </>
  );
});

/** Changes the type of control. A pump that works together with a valve needs a device, so "no control" is cleared. */
function setControlType(holder: ObjectHolder, type: number): void {
  const pump = pumpDeviceOf(holder.record);
  if (type === controlTypes.pumpAndValve && pump && !isRealDevice(pump)) changeProgramme(holder, { pump_device: null });
  changeProgramme(holder, { 'control_devices_settings.control_type': type });
}

const ValveSection = observer(function ValveSection({ holder }: HolderProps) {
  const { record } = holder;
  const isInverse = settingOf(record, 'flags.inverse');
  const hasDevice = isRealDevice(controlDeviceOf(record));
  return (
    <Section title={translate('Устройство клапана')} look="card">
      {isValveTooSlow(record) && <Warning text={translate('valve.warning')} />}
      <DeviceRow
        holder={holder}
        title={translate('Устройство')}
        device="boil_device"
        list="list_3x_automatic_device_objects_for_pump"
        specialChoices={[noControlRecord()]}
      />
      {hasDevice && (
        <SwitchRow
          title={translate('Инверсный режим')}
          description={translate(isInverse ? 'Для нормально открытого клапана' : 'Для нормально закрытого клапана')}
          bound={bindInverse(holder)}
          id="programme.inverse"
        />
      )}
      {hasDevice && (
        <NumberSetting
          holder={holder}
          title={translate('Время полного открытия')}
          setting="control_devices_settings.valve_full_open_seconds"
          range={{ min: 10, max: 300, step: 10, unit: translate('sec') }}
        />
      )}
    </Section>
  );
});

/** Whether heat is requested before the valve has fully opened. */
export function isValveTooSlow(circuit: ObjectRecord): boolean {
  const delay = settingOf(circuit, 'heat_request.delay_raraz_heating_request') * 60;
  return delay < settingOf(circuit, 'control_devices_settings.valve_full_open_seconds');
}

/** Binds the inverse mode of a heater or valve. Its command must contain the inverse mode of the pump, too. */
const bindInverse = (holder: ObjectHolder) =>
  bind(
    () => settingOf(holder.record, 'flags.inverse'),
    (isOn) => {
      const pump = settingOf(holder.record, 'pump_inverse_mode');
      changeProgramme(holder, { 'flags.inverse': isOn, pump_inverse_mode: pump });
    },
  );

const RegulationRows = observer(function RegulationRows({ holder, hasRelay }: HolderProps & { hasRelay: boolean }) {
  if (!isFirmwareAtLeast(holder.record, '2.0.0')) return null;
  return (
    <>
      <NumberSetting
        holder={holder}
        title={translate('Дельта (гистерезис)')}
        setting="regulation_hysteresis"
        range={{ min: 0, max: 10, step: 0.1 }}
      />
      {hasRelay && (
        <>
          <NamedSetting
            holder={holder}
            title={translate('ПИД регуляция')}
            setting="pid_regulation.mode"
            names={[
              translate('По времени (ШИМ)'),
              translate('По теплоносителю (значение будет отправлено в запрос тепла)'),
            ]}
          />
          <NumberSetting
            holder={holder}
            title={translate('Период работы ШИМ')}
            setting="pid_regulation.pwm_period_minutes"
            range={{ min: 2, max: 30, step: 1, unit: translate('min') }}
          />
          <NumberSetting
            holder={holder}
            title={translate('Минимальное время работы')}
            setting="pid_regulation.min_active_seconds"
            range={{ min: 0, max: 600, step: 1, unit: translate('sec') }}
          />
        </>
      )}
    </>
  );
});

/** The heater of a boiler circuit, or the mixing device of a mixing circuit. */
export const SourceSection = observer(function SourceSection({ holder }: HolderProps) {
  const { record } = holder;
  const kind = circuitKind(record);
  if (kind !== 'boiler' && kind !== 'mixing') return null;
  const isMixing = kind === 'mixing';
  const heater = controlDeviceOf(record);
  const isAdapter = !!heater && isKind(heater, 'boilerAdapter');
  const deviceChoice = isMixing ? mixingDevices : { list: 'list_3x_automatic_device_objects', params: heatingDevices };
  return (
    <Section title={translate(isMixing ? 'Смесительное устройство' : 'Boiler settings')} look="card">
      <DeviceRow
        holder={holder}
        title={translate(isMixing ? 'Подключение' : 'Heating Controller')}
        device="boil_device"
        specialChoices={[noControlRecord()]}
        {...deviceChoice}
      />
      {(isMixing || isAdapter) && <SwitchOffRows holder={holder} />}
      {heater && isKind(heater, 'mixerDrive') && <DriveRows drive={heater} />}
      {isRelay(heater) && <InverseRow holder={holder} />}
      <RegulationRows holder={holder} hasRelay={isRelay(heater)} />
      {!isMixing && <ReserveRows holder={holder} />}
    </Section>
  );
});

const mixingDevices = { list: 'list', params: { object_type: [8, 160] } };
const heatingDevices = { for_object_type: String(classicProgramme) };

export const InverseRow = observer(function InverseRow({ holder }: HolderProps) {
  const title = translate('Inverse mode');
  return (
    <SwitchRow
      title={title}
      help={{ title, text: translate('heater.inverse') }}
      bound={bindInverse(holder)}
      id="programme.inverse"
    />
  );
});

/** Settings that are stored on the mixer's drive itself. */
const DriveRows = observer(function DriveRows({ drive }: { drive: ObjectRecord }) {
  const { objects } = useHub();
  const time = bindDevice(holderOf(objects, drive), {
    at: 'config.full_open_seconds',
    type: 'integer',
    command: 'set_mixer',
    version: 1,
  });
  return (
    <>
      <NumberRow
        title={translate('Время полного открывания')}
        range={{ min: 1, max: 300, step: 10, unit: translate('sec') }}
        bound={time}
        none=""
        id="programme.driveTime"
      />
      <Row title={translate('Тип устройства')} value={translate('Привод смесительного крана')} />
    </>
  );
});

/** Whether a heater may be switched off when the programme asks for less than its lower limit. */
const SwitchOffRows = observer(function SwitchOffRows({ holder }: HolderProps) {
  const neverTitle = translate('Никогда не отключать отопитель полностью');
  const afterTimeTitle = translate('Разрешить отключать отопитель спустя время');
  const isAllowed = settingOf(holder.record, 'flags.allow_disable_heat');
  return (
    <>
      <SwitchRow
        title={neverTitle}
        help={{ title: neverTitle, text: translate('heater.neverOff') }}
        bound={bind(
          () => !isAllowed,
          (isOn) => changeProgramme(holder, { 'flags.allow_disable_heat': !isOn }),
        )}
        id="programme.neverOff"
      />
      {isAllowed && (
        <NumberSetting
          holder={holder}
          title={afterTimeTitle}
          help={{ title: afterTimeTitle, text: translate('heater.offAfterTime') }}
          setting="wait_heat_request_before_off_seconds"
          range={{ min: 0, max: 3600, step: 60, unit: translate('sec') }}
        />
      )}
    </>
  );
});

/** The backup heater, and the problems of the boiler in which it takes over. */
const ReserveRows = observer(function ReserveRows({ holder }: HolderProps) {
  const { record } = holder;
  if (!isFirmwareAtLeast(record, '2.0.0')) return null;
  const backupHeater = deviceOf(record, 'error_device');
  return (
    <>
      <DeviceRow
        holder={holder}
        title={translate('Устройство резерва')}
        device="error_device"
        list="list_3x_automatic_device_objects"
        params={heatingDevices}
      />
      {isRelay(backupHeater) && (
        <SwitchSetting holder={holder} title={translate('Инверсный режим')} setting="error_inverse_mode" />
      )}
      {backupHeater && isKind(backupHeater, 'boilerAdapter') && (
        <NumberSetting
          holder={holder}
          title={translate('Уставка теплоносителя')}
          setting="reserv_setpoint"
          range={{ min: 0, max: 100, step: 1, decimals: 1, unit: '°' }}
        />
      )}
      {backupHeater && (
        <>
          <SwitchSetting holder={holder} title={translate('Включать при ошибке котла')} setting="turn_on_if_error" />
          <SwitchSetting
            holder={holder}
            title={translate('Включать при отсутствии связи')}
            setting="turn_on_if_no_link"
          />
          <SwitchSetting
            holder={holder}
            title={translate('Включать при прочих проблемах')}
            setting="turn_on_if_other"
          />
        </>
      )}
    </>
  );
});
