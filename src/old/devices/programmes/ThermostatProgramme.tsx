import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { hasEarlyController } from '../../../core/model/old/controller';
import {
  adapterHeatingTypes,
  heatingModeOf,
  heatingTypeOf,
  heatingTypeText,
  isPresetMode,
  type PresetMode,
  presetSection,
} from '../../../core/model/old/heatingProgramme';
import { isKind, kindCodeOf } from '../../../core/model/old/kinds';
import { settingOf } from '../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { controlDeviceOf } from '../../../core/model/old/records/parse';
import { bindProgramme } from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { CurveRow } from '../curve/CurveRow';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceRow, isRelay } from '../parts/DeviceRow';
import { temperatureSensors } from '../parts/editSensorGroup';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { EnabledRow, ResetSection } from './circuit/basics';
import { PumpOverrunRow } from './circuit/pump';
import { InverseRow } from './circuit/source';
import { HysteresisRow } from './HysteresisRow';
import { manualHelp, ManualRow } from './ManualRow';
import { ProgrammeModes } from './modes/ProgrammeModes';
import { ProgrammeStatus } from './ProgrammeStatus';

/** A heating programme that has separate regulation settings for each of its modes. */
export const ThermostatProgramme = observer(function ThermostatProgramme({ holder }: HolderProps) {
  const { record } = holder;
  // A number instead of the device means that there is no heater to control, and no history.
  const hasHistory = readJsonPath(['config', 'boil_device'], record.json, 'integer') === undefined;
  return (
    <>
      <ProgrammeStatus holder={holder} />
      <ResetSection holder={holder} />
      <Section title={translate('Global settings')} look="card">
        <EnabledRow holder={holder} />
        <ManualRow holder={holder} help={manualHelp(record)} />
        <FavoriteRow holder={holder} />
        <AccessRow holder={holder} />
      </Section>
      <ProgrammeModes holder={holder} />
      <HeaterSection holder={holder} />
      <PumpSection holder={holder} />
      <SensorsSection holder={holder} />
      {hasHistory && <HistoryCard holder={holder} />}
      <JournalSection holder={holder} />
    </>
  );
});

function hasBoilerAdapter(programme: ObjectRecord): boolean {
  const heater = controlDeviceOf(programme);
  return !!heater && isKind(heater, 'boilerAdapter');
}

/** How the boiler adapter regulates the heat in the current mode. Undefined without an adapter. */
function adapterTypeOf(programme: ObjectRecord) {
  const mode = heatingModeOf(programme);
  return hasBoilerAdapter(programme) && isPresetMode(mode) ? heatingTypeOf(programme, mode) : undefined;
}

const HeaterSection = observer(function HeaterSection({ holder }: HolderProps) {
  const { record } = holder;
  const mode = heatingModeOf(record);
  const canInvert = !hasBoilerAdapter(record) && !hasEarlyController(record);
  return (
    <Section title={translate('Boiler settings')} look="card">
      <DeviceRow
        holder={holder}
        title={translate('Heating Controller')}
        device="boil_device"
        list="list_3x_automatic_device_objects"
        params={{ for_object_type: String(kindCodeOf(record)) }}
      />
      {canInvert && <InverseRow holder={holder} />}
      {isPresetMode(mode) && <RegulationRows holder={holder} mode={mode} />}
    </Section>
  );
});

interface ModeProps extends HolderProps {
  mode: PresetMode;
}

/** The regulation settings of the current mode. */
const RegulationRows = observer(function RegulationRows({ holder, mode }: ModeProps) {
  const { record } = holder;
  const section = presetSection(mode);
  const hasHysteresis = isRelay(controlDeviceOf(record)) || adapterTypeOf(record)?.startsWith('Relay');
  return (
    <>
      {hasBoilerAdapter(record) && <AdapterTypeRow holder={holder} mode={mode} />}
      {hasHysteresis && <HysteresisRow bound={bindProgramme(holder, `${section}.hyst`)} />}
      <CurveRow bound={bindProgramme(holder, `${section}.otc_line`)} id="programme.curve" />
    </>
  );
});

const AdapterTypeRow = observer(function AdapterTypeRow({ holder, mode }: ModeProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const setting = `${presetSection(mode)}.tune` as const;
  const title = translate('Regulation type');
  const options = [...adapterHeatingTypes()].map(([value, label]) => ({ value, label }));
  return (
    <PickerRow
      title={title}
      value={heatingTypeText(adapterTypeOf(record))}
      bound={bindProgramme(holder, setting)}
      pick={() => pickOption(navigator, { title, options, value: settingOf(record, setting) })}
      id="programme.regulation"
    />
  );
});

const PumpSection = observer(function PumpSection({ holder }: HolderProps) {
  const title = translate('Pump settings');
  return (
    <Section title={title} help={{ title, text: translate('pump.about') }} look="card">
      <DeviceRow
        holder={holder}
        title={translate('Pump Controller')}
        device="pump_device"
        list="list_3x_automatic_device_objects_for_pump"
        emptyText={translate('No suitable devices')}
      />
      <PumpOverrunRow holder={holder} />
    </Section>
  );
});

const SensorsSection = observer(function SensorsSection({ holder }: HolderProps) {
  const followsWeather = adapterTypeOf(holder.record)?.includes('PZA');
  return (
    <Section title={translate('Termosensors')} look="card">
      <DeviceRow
        holder={holder}
        title={translate('Room termosensor')}
        device="air_sensors_group.sensor0"
        {...temperatureSensors}
      />
      {followsWeather && (
        <DeviceRow
          holder={holder}
          title={translate('Environment termosensor')}
          device="out_sensors_group.sensor0"
          {...temperatureSensors}
        />
      )}
    </Section>
  );
});
