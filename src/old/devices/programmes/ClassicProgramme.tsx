import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { hasEarlyController } from '../../../core/model/old/controller';
import { adapterHeatingTypes } from '../../../core/model/old/heatingProgramme';
import { classicProgramme } from '../../../core/model/old/kinds';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import { controlDeviceOf, linkedRecord, pumpDeviceOf } from '../../../core/model/old/records/parse';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import {
  bindHysteresis,
  bindInversion,
  bindManualMode,
  setClassicDevice,
  setHeater,
} from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { CurveRow } from '../curve/CurveRow';
import { HistoryCard } from '../history/HistoryCard';
import { ChosenDevice } from '../parts/DeviceRow';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { NamedRow } from '../parts/NamedRow';
import { bindAdapterCurve, bindAdapterType, setOutdoorSensor } from './adapterSettings';
import { ResetSection } from './circuit/basics';
import { PumpOverrunRow } from './circuit/pump';
import { HysteresisRow } from './HysteresisRow';
import { manualHelp } from './ManualRow';
import { ClassicModes } from './modes/ClassicModes';
import { ProgrammeStatus } from './ProgrammeStatus';

/** The older heating programme, which heats a single room by a relay or a boiler adapter. */
export const ClassicProgramme = observer(function ClassicProgramme({ holder }: HolderProps) {
  const { record, boiler: adapter } = holder;
  // Only the adapter's own record has its outdoor thermometer.
  useEffect(() => adapter?.follow(), [adapter]);
  return (
    <>
      <ProgrammeStatus holder={holder} />
      <ResetSection holder={holder} isAlwaysThere />
      <Section title={translate('Global settings')} look="card">
        <SwitchRow
          title={translate(adapter ? 'Manual mode for pump' : 'Manual mode')}
          help={manualHelp(record)}
          bound={bindManualMode(holder)}
          id="programme.manual"
        />
        <FavoriteRow holder={holder} />
        <AccessRow holder={holder} />
      </Section>
      <ClassicModes holder={holder} />
      <SettingsSection holder={holder} adapter={adapter} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
    </>
  );
});

const SettingsSection = observer(function SettingsSection({
  holder,
  adapter,
}: HolderProps & { adapter?: ObjectHolder }) {
  const { record } = holder;
  const ofSystem = { id_system: String(record.systemId) };
  const sensors = { list: 'list_3x_sensor_not_in_program_objects', params: { id_program: String(record.id) } };
  const heaterTitle = translate('Heating Controller');
  const inverseTitle = translate('Inverse mode');
  const canInvert = !adapter && !hasEarlyController(record);
  return (
    <Section title={translate('Settings')} look="card">
      <ChosenDevice
        title={heaterTitle}
        help={{ title: heaterTitle, text: translate('heater.about') }}
        device={controlDeviceOf(record)}
        list="list_3x_automatic_device_objects"
        params={{ ...ofSystem, for_object_type: String(classicProgramme) }}
        onChoose={(device) => setHeater(holder, device)}
        id="programme.boil_device"
      />
      {canInvert && (
        <SwitchRow
          title={inverseTitle}
          help={{ title: inverseTitle, text: translate('heater.inverse') }}
          bound={bindInversion(holder)}
          id="programme.inverse"
        />
      )}
      {adapter && <AdapterRows adapter={adapter} />}
      <ChosenDevice
        title={translate('Room Termometer')}
        device={linkedRecord(record, 'config', 'sensor_temperature')}
        {...sensors}
        onChoose={(sensor) => setClassicDevice(holder, 'sensor_temperature', sensor)}
        id="programme.sensor_temperature"
      />
      {adapter && (
        <ChosenDevice
          title={translate('Environment termometer')}
          device={linkedRecord(adapter.record, 'config', 'sensor_environment')}
          {...sensors}
          onChoose={(sensor) => setOutdoorSensor(adapter, sensor)}
          id="programme.sensor_environment"
        />
      )}
      <HysteresisRow bound={bindHysteresis(holder)} />
      <ChosenDevice
        title={translate('Pump Controller')}
        device={pumpDeviceOf(record)}
        list="list_3x_automatic_device_objects_for_pump"
        params={ofSystem}
        onChoose={(device) => setClassicDevice(holder, 'pump_device', device)}
        id="programme.pump_device"
      />
      <PumpOverrunRow holder={holder} />
    </Section>
  );
});

/** The programme's settings that are stored on the boiler adapter. */
const AdapterRows = observer(function AdapterRows({ adapter }: { adapter: ObjectHolder }) {
  const { record } = adapter;
  if (!(record instanceof BoilerAdapterRecord)) return null;
  return (
    <>
      <NamedRow
        title={translate('Boiler mode')}
        names={adapterHeatingTypes()}
        bound={bindAdapterType(adapter)}
        id="programme.boilerMode"
      />
      {record.weatherCurve === 1 && <CurveRow bound={bindAdapterCurve(adapter)} id="programme.curve" />}
    </>
  );
});
