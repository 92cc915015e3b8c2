import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { showFailure } from '../../../../controls/showFailure';
import { bind } from '../../../../core/bound';
import { readJsonPath } from '../../../../core/json/read';
import { deepCopyJson, setJsonAtPath } from '../../../../core/json/write';
import { Loading } from '../../../../core/loading';
import { heatRequestModes } from '../../../../core/model/old/choices';
import { circuitKind, hasModeRules } from '../../../../core/model/old/circuits';
import { hasFeature, isFirmwareAtLeast } from '../../../../core/model/old/controller';
import {
  controlModes,
  heatingModeText,
  heatRequestStatusText,
  modeByCode,
  warmWeatherModes,
} from '../../../../core/model/old/heatingProgramme';
import {
  deviceOf,
  programmeChange,
  type ProgrammeSetting,
  settingOf,
  type SettingValue,
} from '../../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../../core/model/old/records/objectRecord';
import { controlDeviceOf, parseObjectRecord } from '../../../../core/model/old/records/parse';
import type { ObjectHolder } from '../../../../core/objects/old/objectHolder';
import { changeProgramme } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { pickOption } from '../../../../ui/choices/pickOption';
import { useHolder, useIsShown, useNavigator } from '../../../../ui/navigation/page';
import { NumberRow } from '../../../../ui/rows/NumberRow';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { SwitchRow } from '../../../../ui/rows/SwitchRow';
import { useServices } from '../../../../ui/services';
import { DeviceRow, isRealDevice } from '../../parts/DeviceRow';
import { NamedRow } from '../../parts/NamedRow';
import { NamedSetting, NumberSetting, SwitchSetting } from '../../parts/SettingRows';
import { SettingsPage } from '../../parts/SettingsPage';
import { Warning } from '../../parts/Warning';
import { isValveTooSlow } from './source';

/** The automatic change of a circuit's mode by the outdoor temperature. */
export const AutomaticSection = observer(function AutomaticSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  if (!hasModeRules(holder.record) || circuitKind(holder.record) === 'hotWater') return null;
  return (
    <Section title={translate('Автоматический режим')} look="card">
      <SwitchSetting
        holder={holder}
        title={translate('Автоматическая смена режимов')}
        setting="auto_mode_conf.allow_auto_mode"
      />
      <Row
        title={translate('Настройки автоматической смены режимов')}
        onPress={() => void navigator.push(ModeRulesPage, { holder })}
        id="programme.modeRules"
      />
    </Section>
  );
});

/** The codes of the modes that a circuit can change to when it gets cold outside. */
const coldWeatherModes = [1, 2, 3, 5];
const coldRequestModes = [1, 7];

const maxTemperature = 50;
const minTemperature = -10;

const ModeRulesPage = observer(function ModeRulesPage({ holder }: HolderProps) {
  const { record } = holder;
  const gap = isFirmwareAtLeast(record, '2.5.0') ? 2 : 5;
  const coldLimit = settingOf(record, 'auto_mode_conf.cold_weather_mode.temperature') ?? maxTemperature;
  const warmLimit = settingOf(record, 'auto_mode_conf.warm_weather_mode.temperature') ?? maxTemperature;
  const modeNames = (codes: readonly number[]) =>
    new Map(codes.map((code) => [code, heatingModeText(modeByCode(record, code)!)]));
  const heatsOnRequest = settingOf(record, 'auto_mode_conf.control_mode') === controlModes.onRequest;
  const degrees = { step: 1, decimals: 1, unit: '°C' };
  return (
    <SettingsPage title={translate('Cмена режимов')}>
      <Section look="card">
        <SwitchRow
          title={translate('Включать режим при похолодании')}
          bound={bindRule(holder, 'auto_mode_conf.cold_weather_mode.active')}
          id="cold.active"
        />
        <NamedRow
          title={translate('Режим')}
          names={modeNames(heatsOnRequest ? coldRequestModes : coldWeatherModes)}
          bound={bindRule(holder, 'auto_mode_conf.cold_weather_mode.mode')}
          id="cold.mode"
        />
        <NumberRow
          title={translate('При температуре улицы ниже')}
          range={{ ...degrees, min: minTemperature, max: warmLimit - gap }}
          bound={bindRule(holder, 'auto_mode_conf.cold_weather_mode.temperature')}
          none=""
          id="cold.temperature"
        />
      </Section>
      <Section look="card">
        <SwitchRow
          title={translate('Включать режим при потеплении')}
          bound={bindRule(holder, 'auto_mode_conf.warm_weather_mode.active')}
          id="warm.active"
        />
        <NamedRow
          title={translate('Режим')}
          names={modeNames(warmWeatherModes)}
          bound={bindRule(holder, 'auto_mode_conf.warm_weather_mode.mode')}
          id="warm.mode"
        />
        <NumberRow
          title={translate('При температуре улицы выше')}
          range={{ ...degrees, min: Math.min(coldLimit + gap, 0), max: maxTemperature }}
          bound={bindRule(holder, 'auto_mode_conf.warm_weather_mode.temperature')}
          none=""
          id="warm.temperature"
        />
      </Section>
    </SettingsPage>
  );
});

const weatherRules = [
  'auto_mode_conf.allow_auto_mode',
  'auto_mode_conf.warm_weather_mode.active',
  'auto_mode_conf.warm_weather_mode.mode',
  'auto_mode_conf.warm_weather_mode.temperature',
  'auto_mode_conf.cold_weather_mode.active',
  'auto_mode_conf.cold_weather_mode.mode',
  'auto_mode_conf.cold_weather_mode.temperature',
] as const satisfies ProgrammeSetting[];
type WeatherRule = (typeof weatherRules)[number];

const rulesPath = 'config.auto_mode_conf';

/** Binds one of the rules. Controllers accept them only all together. */
const bindRule = <K extends WeatherRule>(holder: ObjectHolder, rule: K) =>
  bind<NonNullable<SettingValue<K>>>(
    () => settingOf(holder.record, rule) ?? undefined,
    (value) => {
      const rules = deepCopyJson(readJsonPath([], holder.valueAt(rulesPath), 'map') ?? {});
      setJsonAtPath(rules, rule.split('.').slice(1), value);
      const latestParams = () => {
        const latestRules = weatherRules.map((other) => [other, settingOf(holder.record, other) ?? null]);
        return programmeChange(holder.record, Object.fromEntries(latestRules)).params;
      };
      void holder.changeWhole(rulesPath, rules, 'set_prog_therm', latestParams, 1);
    },
  );

const contacts = { object_type: '417' };

/** An external thermostat, whose contact requests heat from a circuit. */
export const ThermostatSection = observer(function ThermostatSection({ holder }: HolderProps) {
  const { record } = holder;
  if (!hasFeature(record, 'heatRequests')) return null;
  const title = translate('Внешний термостат');
  const contactModes = new Map([
    [1, translate('При замыкании')],
    [2, translate('При размыкании')],
  ]);
  return (
    <Section title={title} footer={translate('Состояние: ') + heatRequestStatusText(record)} look="card">
      <SwitchSetting holder={holder} title={translate('Активен')} setting="thermostat.enabled" />
      <DeviceRow holder={holder} title={title} device="thermostat.device" list="list" params={contacts} />
      <NamedSetting
        holder={holder}
        title={translate('Запрашивать тепло')}
        setting="thermostat.thermostat_mode"
        names={contactModes}
      />
    </Section>
  );
});

/** Two of the codes of `heatRequestModes`. */
const [requestsOff, fixedTemperature] = [0, 3];

/** How a circuit requests heat, and from which object. */
export const RequestsSection = observer(function RequestsSection({ holder }: HolderProps) {
  const { record } = holder;
  const kind = circuitKind(record);
  if (!hasFeature(record, 'heatRequests') || !kind || kind === 'boiler') return null;
  const mode = settingOf(record, 'heat_request.mode');
  const isOn = mode !== requestsOff;
  const isFixed = mode === fixedTemperature;
  const minutes = { min: 0, max: 10, step: 1, unit: translate('min') };
  return (
    <Section title={translate('Запрос тепла')} look="card">
      {isOn && isRealDevice(controlDeviceOf(record)) && isValveTooSlow(record) && (
        <Warning text={translate('valve.warning')} />
      )}
      <NamedSetting
        holder={holder}
        title={translate('Режим')}
        setting="heat_request.mode"
        names={heatRequestModes.map((name) => translate(name))}
      />
      {isFixed && (
        <NumberSetting
          holder={holder}
          title={translate('Temperature')}
          setting="heat_request.temperature"
          range={{ min: 30, max: 100, step: 0.5, unit: '°C' }}
        />
      )}
      {isOn && !isFixed && (
        <NumberSetting
          holder={holder}
          title={translate('Коррекция запроса')}
          setting="heat_request.correction"
          range={{ min: 0, max: 40, step: 0.5 }}
        />
      )}
      <ReceiverRow holder={holder} />
      <NumberSetting
        holder={holder}
        title={translate('Задержка отправки запроса на тепло')}
        setting="heat_request.delay_raraz_heating_request"
        range={minutes}
      />
      {isFirmwareAtLeast(record, '2.6.12') && (
        <NumberSetting
          holder={holder}
          title={translate('Задержка снятия запроса на тепло (удержание)')}
          setting="heat_request.hr_delay_down"
          range={minutes}
        />
      )}
      <NumberSetting
        holder={holder}
        title={translate('Задержка отключения контура при снятии запроса')}
        setting="heat_request.delay_stop_heating_request"
        range={minutes}
      />
    </Section>
  );
});

/** The name that identifies a cascade, whose id can differ. */
const cascadeName = 'Каскад';

const isSameReceiver = (one: ObjectRecord | undefined, other: ObjectRecord) =>
  one?.name === cascadeName ? other.name === cascadeName : other.id === one?.id;

/** Adds the current receiver to the offered ones if the cloud doesn't offer it any more. A cascade isn't added. */
function withCurrent(offeredReceivers: readonly ObjectRecord[], current: ObjectRecord | undefined) {
  const isMissing = !offeredReceivers.some((record) => isSameReceiver(current, record));
  return current && current.name !== cascadeName && isMissing ? [current, ...offeredReceivers] : offeredReceivers;
}

const ReceiverRow = observer(function ReceiverRow({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const currentReceiver = deviceOf(holder.record, 'heat_request.receiver');
  const title = translate('Источник тепла');
  const receivers = useHolder(() => new Loading(() => app.oldCabinet.heatRequestReceivers(holder.id)));
  const isShown = useIsShown();
  const pickReceiver = async () => {
    await receivers.load();
    // The choice mustn't open over another page.
    if (!isShown()) return;
    if (receivers.state === 'failed') showFailure(app.notices, receivers.error);
    if (receivers.state !== 'loaded' || !receivers.value) return;
    const offeredReceivers = receivers.value.map((json) => parseObjectRecord(json));
    const choices = withCurrent(offeredReceivers, currentReceiver);
    if (!choices.length && !currentReceiver)
      return app.notices.show({ title: translate('No suitable object'), tone: 'neutral' });
    const picked = await pickOption(navigator, {
      title,
      options: [
        ...choices.map((record) => ({ value: record, label: record.name })),
        ...(currentReceiver ? [{ value: null, label: translate('Use none') }] : []),
      ],
      value: choices.find((record) => isSameReceiver(currentReceiver, record)),
      id: 'receiver',
    });
    if (picked !== undefined) changeProgramme(holder, { 'heat_request.receiver': picked });
  };
  return (
    <Row
      title={title}
      value={currentReceiver?.name ?? translate('Select')}
      onPress={pickReceiver}
      id="programme.receiver"
    />
  );
});
