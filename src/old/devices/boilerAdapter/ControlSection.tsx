import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { adapted } from '../../../core/bound';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { builtInSensor, roomSensorOf } from '../../../core/model/old/records/parse';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import { useNavigator } from '../../../ui/navigation/page';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { ChosenDevice } from '../parts/DeviceRow';
import { temperatureSensors } from '../parts/editSensorGroup';
import { SetpointRow } from '../parts/SetpointRow';
import { boilerMode, boilerModes, modesOf } from './modes';
import { bindNumber, bindSwitch, adapterCommand } from './setting';

/** How the adapter controls the boiler: the mode, heating on or off, and the setpoint. */
export const ControlSection = observer(function ControlSection({ holder }: HolderProps) {
  const { record } = holder;
  const modes = modesOf(record);
  const regulatesAir = modes.length > 0 && boilerMode(record) === boilerModes.byAir;
  return (
    <Section title={translate('Control')} look="card">
      {modes.length > 0 && <ModeRow holder={holder} modes={modes} />}
      {isKind(record, 'bypassAdapter') && (
        <SwitchRow
          title={translate('Bypass')}
          description={translate('ebusAdapterBypassHint')}
          bound={bindSwitch(holder, 'bypass_mode', { isLockable: true })}
          needsConnection
          id="boiler.bypass"
        />
      )}
      <SwitchRow
        title={translate('Heating')}
        bound={bindSwitch(holder, 'channel_1_status', { isLockable: true, staleSnapshots: 1 })}
        needsConnection
        id="boiler.heating"
      />
      {regulatesAir ? <AirRows holder={holder} /> : <CoolantRow holder={holder} />}
    </Section>
  );
});

const ModeRow = observer(function ModeRow({ holder, modes }: HolderProps & { modes: readonly number[] }) {
  const navigator = useNavigator();
  const title = translate('Режим управления котлом');
  const modeNames = [
    translate('По теплоносителю'),
    translate('По воздуху алгоритмами котла'),
    translate('По ПЗА алгоритмами котла'),
  ];
  const value = boilerMode(holder.record);
  const options = modes.map((mode) => ({ value: mode, label: modeNames[mode]! }));
  return (
    <PickerRow
      title={title}
      value={modeNames[value]}
      bound={bindNumber(holder, 'boiler_mode', { isLockable: true })}
      pick={() => pickOption(navigator, { title, options, value })}
      needsConnection
      id="boiler.mode"
    />
  );
});

/** The boiler's own sensor, as the adapter's settings and its command name it. */
const builtInSensorCode = 254;
const builtInSensorParam = -2;
const noSensorParam = -1;

const AirRows = observer(function AirRows({ holder }: HolderProps) {
  const title = translate('Уставка воздуха');
  const text = translate(
    'Если адаптер не добавлен в программу отопления, он будет пытаться поддерживать заданную температуру в воздухе.',
  );
  const bound = bindNumber(holder, 'room_setpoint', { isLockable: true });
  const setSensor = (sensor: ObjectRecord | null) => {
    const isBuiltIn = !!sensor && sensor.id < 0;
    const values = {
      'config.room_temperature': isBuiltIn ? builtInSensorCode : null,
      'config.room_temperature_device': isBuiltIn ? null : (sensor?.json ?? null),
    };
    const param = isBuiltIn ? builtInSensorParam : (sensor?.id ?? noSensorParam);
    void holder.change(values, adapterCommand, { room_temperature: param });
  };
  return (
    <>
      <NumberRow
        title={title}
        help={bound.isEnabled ? { title, text } : undefined}
        bound={bound}
        range={{ min: 0, max: 100, step: 1, unit: '°' }}
        needsConnection
        id="boiler.air"
      />
      <ChosenDevice
        title={translate('Датчик темп. комнаты')}
        device={roomSensorOf(holder.record)}
        list={temperatureSensors.list}
        params={{ id_system: String(holder.record.systemId), ...temperatureSensors.params }}
        specialChoices={[builtInSensor()]}
        needsConnection
        onChoose={setSensor}
        id="boiler.roomSensor"
      />
    </>
  );
});

/** Values that mean that no setpoint has been set. */
const unsetSetpoints = [3276.7, 32767];

const CoolantRow = observer(function CoolantRow({ holder }: HolderProps) {
  const bound = bindNumber(holder, 'set_channel_1_temperature', { isLockable: true });
  const help = {
    title: translate('Coolant body setpoint'),
    text: translate(
      'Если адаптер не добавлен в программу отопления, он будет пытаться поддерживать заданную температуру в теплоносителе.',
    ),
  };
  const isUnset = bound.value !== undefined && unsetSetpoints.includes(bound.value);
  return (
    <SetpointRow
      help={help}
      bound={isUnset ? adapted(bound, { value: undefined }) : bound}
      unit="°"
      id="boiler.coolant"
    />
  );
});
