import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { adapted, type Bound } from '../../../../core/bound';
import { chosenBoiler, usesBoilerCatalog } from '../../../../core/model/old/adapterBoilers';
import { circuitKind } from '../../../../core/model/old/circuits';
import { hasAutomaticModes } from '../../../../core/model/old/controller';
import {
  controlModes,
  type HeatingMode,
  heatingModeText,
  heatingTypes,
  heatingTypeText,
  isCoolantCurve,
  isPresetMode,
  type PresetMode,
  presetSection,
  presetValue,
  setpointMedium,
} from '../../../../core/model/old/heatingProgramme';
import { isKind, isRoomProgramme } from '../../../../core/model/old/kinds';
import { settingOf } from '../../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../../core/model/old/records/objectRecord';
import { controlDeviceOf } from '../../../../core/model/old/records/parse';
import { bindProgramme, setPreset } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { writeDecimal } from '../../../../ui/fields/number';
import { pickNumber } from '../../../../ui/fields/pickNumber';
import { useNavigator } from '../../../../ui/navigation/page';
import { NumberRow } from '../../../../ui/rows/NumberRow';
import { PickerRow } from '../../../../ui/rows/PickerRow';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { curveColours } from '../../curve/chooseCurve';
import { CurveRow } from '../../curve/CurveRow';
import { EditedNumberRow } from '../../parts/EditedNumberRow';
import { NamedRow } from '../../parts/NamedRow';
import { SwitchSetting } from '../../parts/SettingRows';
import { HysteresisRow } from '../HysteresisRow';
import { editProgrammeWeek } from './editProgrammeWeek';

const [relay, pid, direct] = [0, 1, 2];

/** The settings of one mode of a programme. */
export const PresetSettings = observer(function PresetSettings({ holder, mode }: HolderProps & { mode: HeatingMode }) {
  const title = heatingModeText(mode);
  if (!isPresetMode(mode))
    return (
      <Section title={title} look="card">
        <WeekRow holder={holder} />
      </Section>
    );
  const { record } = holder;
  const isOfRoom = isRoomProgramme(record);
  const hasOwnPid = !isOfRoom && settingOf(record, `${presetSection(mode)}.pid_set`);
  return (
    <>
      <Section title={title} look="card">
        {isOfRoom ? <SetpointRow holder={holder} mode={mode} /> : <PresetRows holder={holder} mode={mode} />}
      </Section>
      {hasOwnPid && <PidSection holder={holder} />}
    </>
  );
});

/** The link to a programme's weekly schedule. */
export const WeekRow = observer(function WeekRow({ holder }: HolderProps) {
  const navigator = useNavigator();
  return (
    <Row
      title={translate('Schedule setup')}
      needsConnection
      onPress={() => void editProgrammeWeek(navigator, holder)}
      id="programme.schedule"
    />
  );
});

interface PresetProps extends HolderProps {
  mode: PresetMode;
}

const SetpointRow = observer(function SetpointRow({ holder, mode }: PresetProps) {
  const value = presetValue(holder.record, mode);
  const set = (degrees: number) => setPreset(holder, mode, degrees);
  return (
    <NumberRow
      title={translate('Setpoint')}
      range={{ min: -55, max: 100, step: 0.5, unit: '°' }}
      none="-"
      bound={{ value, set, isBusy: false, isEnabled: value !== undefined }}
      needsConnection
      id="preset.value"
    />
  );
});

const PresetRows = observer(function PresetRows({ holder, mode }: PresetProps) {
  const { record } = holder;
  const section = presetSection(mode);
  const isOfCoolant = setpointMedium(settingOf(record, `${section}.aim_stuff`)) === 'Coolant';
  const followsWeather = isCoolantCurve(record, mode);
  const type = settingOf(record, `${section}.tune`);
  const handlesThermostat =
    mode !== 'OwnValue' &&
    hasAutomaticModes(record) &&
    settingOf(record, 'auto_mode_conf.control_mode') === controlModes.combined &&
    settingOf(record, `${section}.thermostat_status`) !== undefined;
  return (
    <>
      {circuitKind(record) === 'hotWater' ? (
        <Row title={translate('Cicuit')} value={translate('Бойлер')} />
      ) : (
        <NamedRow
          title={translate('Cicuit')}
          bound={withDefaultZero(bindProgramme(holder, `${section}.aim_stuff`))}
          names={[translate('Coolant body circuit'), translate('Air circuit')]}
          chosen={translate(isOfCoolant ? 'Coolant' : 'Air')}
          needsConnection
          id="preset.medium"
        />
      )}
      <NamedRow
        title={translate('Regulation type')}
        bound={bindProgramme(holder, `${section}.tune`)}
        names={typeNames(record, isOfCoolant)}
        chosen={heatingTypeText(heatingTypes[type]?.[0])}
        needsConnection
        id="preset.type"
      />
      {type === pid && (
        <SwitchSetting holder={holder} title={translate('Own PID')} setting={`${section}.pid_set`} needsConnection />
      )}
      {type === relay && <HysteresisRow bound={bindProgramme(holder, `${section}.hyst`)} needsConnection />}
      {isOfCoolant && (
        <NamedRow
          title={translate('Setpoint type')}
          bound={withDefaultZero(bindProgramme(holder, `${section}.setpoint_type`))}
          names={[translate('Manual setpoint type'), translate('PZA setpoint type')]}
          needsConnection
          id="preset.source"
        />
      )}
      {!followsWeather && <SetpointRow holder={holder} mode={mode} />}
      {handlesThermostat && (
        <SwitchSetting
          holder={holder}
          title={translate('Обрабатывать термостат')}
          setting={`${section}.thermostat_status`}
          needsConnection
        />
      )}
      {followsWeather && <CurveRows holder={holder} mode={mode} />}
    </>
  );
});

/** The weather curve that sets the coolant's temperature in a mode. */
const CurveRows = observer(function CurveRows({ holder, mode }: PresetProps) {
  const section = presetSection(mode);
  return (
    <>
      <CurveRow
        bound={bindProgramme(holder, `${section}.otc_line`)}
        colour={curveColours[mode]}
        programme={holder.record}
        id="preset.curve"
      />
      <EditedNumberRow
        title={translate('Shift')}
        range={{ min: -100, max: 100, step: 0.5, unit: '°' }}
        bound={bindProgramme(holder, `${section}.shift`)}
        needsConnection
        id="preset.shift"
      />
    </>
  );
});

const withDefaultZero = (bound: Bound<number>): Bound<number> =>
  adapted(bound, {
    get value() {
      return bound.value ?? 0;
    },
  });

/** The types of regulation that can be chosen. */
function typeNames(programme: ObjectRecord, isOfCoolant: boolean): string[] {
  const codes = [relay, pid, ...(isOfCoolant || heatsAirDirectly(programme) ? [direct] : [])];
  return codes.map((code) => heatingTypeText(heatingTypes[code]![0]));
}

/** The bit of a boiler model's flag that stands for control by the air's temperature. */
const controlledByAir = 2;

/** Whether the air's temperature can control the boiler directly, without a regulator in between. */
function heatsAirDirectly(programme: ObjectRecord): boolean {
  const adapter = controlDeviceOf(programme);
  if (!adapter || !isKind(adapter, 'boilerAdapter')) return false;
  return usesBoilerCatalog(adapter) && ((chosenBoiler(adapter).model?.flag ?? 0) & controlledByAir) !== 0;
}

/** The PID coefficients, which all modes of a programme share. */
const PidSection = observer(function PidSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const coefficientRow = (name: 'xp' | 'ti' | 'td', title: string, max: number, step: number) => {
    const bound = bindProgramme(holder, `conf_pid.${name}`);
    const { value } = bound;
    return (
      <PickerRow
        title={title}
        value={value === undefined ? '' : writeDecimal(value)}
        bound={bound}
        pick={() => pickNumber(navigator, { title, value, min: 0, max, step, decimals: 2 })}
        needsConnection
        id={`programme.conf_pid.${name}`}
      />
    );
  };
  return (
    <Section title={translate('PID parameters')} look="card">
      {coefficientRow('xp', translate('Полоса пропорциональности'), 100_000, 1)}
      {coefficientRow('ti', translate('Интегральная постоянная'), 10_000, 0.01)}
      {coefficientRow('td', translate('Дифференциальная постоянная'), 1000, 1)}
    </Section>
  );
});
