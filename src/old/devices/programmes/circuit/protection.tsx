import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { bind } from '../../../../core/bound';
import { circuitKind, hasModeRules } from '../../../../core/model/old/circuits';
import { hasFeature, isFirmwareAtLeast } from '../../../../core/model/old/controller';
import { antilegionellaNextLaunchText, warmPeriodDay } from '../../../../core/model/old/heatingProgramme';
import { settingOf } from '../../../../core/model/old/programmeSettings';
import type { Notices } from '../../../../core/notices';
import type { ObjectHolder } from '../../../../core/objects/old/objectHolder';
import { bindProgramme, changeProgramme } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { useApp } from '../../../../ui/appContext';
import { pickOption } from '../../../../ui/choices/pickOption';
import { pickDateTime } from '../../../../ui/dates/pickDateTime';
import { locale } from '../../../../ui/dates/timeText';
import { showActions } from '../../../../ui/dialogs/showActions';
import { useNavigator } from '../../../../ui/navigation/page';
import { NumberRow } from '../../../../ui/rows/NumberRow';
import { PickerRow } from '../../../../ui/rows/PickerRow';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { useServices } from '../../../../ui/services';
import { DeviceRow } from '../../parts/DeviceRow';
import { NamedSetting, NumberSetting, SwitchSetting } from '../../parts/SettingRows';

/** The time of the year in which a circuit's frost protection and emergency mode are off. */
export const WarmPeriodSection = observer(function WarmPeriodSection({ holder }: HolderProps) {
  const { record } = holder;
  if (!hasFeature(record, 'warmPeriod')) return null;
  const title = translate('Теплый период года');
  return (
    <Section title={title} help={{ title, text: translate('warmPeriod.about') }} look="card">
      <SwitchSetting holder={holder} title={translate('Активен')} setting="warm_period.status" />
      {settingOf(record, 'warm_period.status') && (
        <>
          <DayRow holder={holder} title={translate('Начало периода')} end="first" />
          <DayRow holder={holder} title={translate('Конец периода')} end="last" />
        </>
      )}
    </Section>
  );
});

/** A leap year, so that 29 February can be chosen. */
const anyYear = { year: 2000, month: 1, day: 1, hour: 0, minute: 0, second: 0 };

const DayRow = observer(function DayRow({
  holder,
  title,
  end,
}: HolderProps & { title: string; end: 'first' | 'last' }) {
  const navigator = useNavigator();
  const storedDay = warmPeriodDay(holder.record, end);
  const pickDay = async () => {
    const pickedDay = await pickDateTime(navigator, { kind: 'day', title, value: { ...anyYear, ...storedDay } });
    if (!pickedDay || (pickedDay.month === storedDay?.month && pickedDay.day === storedDay.day)) return;
    const { month, day } = pickedDay;
    changeProgramme(
      holder,
      end === 'first'
        ? { 'warm_period.raraz_month': month, 'warm_period.raraz_day': day }
        : { 'warm_period.end_month': month, 'warm_period.end_day': day },
    );
  };
  return (
    <Row
      title={title}
      value={storedDay && shortDay(storedDay)}
      onPress={() => void pickDay()}
      id={`warmPeriod.${end}`}
    />
  );
});

/** Such as "05 Sept". */
const shortDay = ({ month, day }: { month: number; day: number }) =>
  new Intl.DateTimeFormat(locale(), { day: '2-digit', month: 'short', timeZone: 'UTC' }).format(
    Date.UTC(anyYear.year, month - 1, day),
  );

const frostRange = { min: -40, max: 100, step: 1, unit: '°' };

export const AntifreezeSection = observer(function AntifreezeSection({ holder }: HolderProps) {
  const { notices } = useApp();
  return (
    <Section title={translate('Antifreeze')} look="card">
      <SwitchSetting holder={holder} title={translate('Активен')} setting="flags.antifreeze" />
      {settingOf(holder.record, 'flags.antifreeze') && (
        <>
          <NumberRow
            title={translate('Turn on temperature')}
            range={frostRange}
            bound={bindFrost(holder, notices, 'lo_value')}
            none=""
            id="antifreeze.low"
          />
          <NumberRow
            title={translate('Turn off temperature')}
            range={frostRange}
            bound={bindFrost(holder, notices, 'hi_value')}
            none=""
            id="antifreeze.high"
          />
        </>
      )}
    </Section>
  );
});

/** Binds the temperature at which frost protection begins or ends. It must begin at a lower one than it ends at. */
const bindFrost = (holder: ObjectHolder, notices: Notices, end: 'lo_value' | 'hi_value') =>
  bind(
    () => settingOf(holder.record, `antifreeze.${end}`),
    (value) => {
      const isLow = end === 'lo_value';
      const low = isLow ? value : settingOf(holder.record, 'antifreeze.lo_value');
      const high = isLow ? settingOf(holder.record, 'antifreeze.hi_value') : value;
      if (low === undefined || high === undefined || low < high)
        return changeProgramme(holder, { [`antifreeze.${end}`]: value });
      notices.show({ title: translate(isLow ? 'antifreeze.lowTooHigh' : 'antifreeze.highTooLow'), tone: 'error' });
    },
  );

/** What a circuit does while its sensors fail. */
export const EmergencySection = observer(function EmergencySection({ holder }: HolderProps) {
  const hasMoreSettings = hasModeRules(holder.record);
  const unit = translate('min');
  return (
    <Section title={translate('Malfunction mode')} look="card">
      <DeviceRow
        holder={holder}
        title={translate('Turn on on malfunction')}
        device="crash_device"
        list="list_3x_automatic_device_objects_for_pump"
      />
      {hasMoreSettings && (
        <>
          <SwitchSetting holder={holder} title={translate('Инверсный режим')} setting="crash_inverse_mode" />
          <NumberSetting
            holder={holder}
            title={translate('Задержка аварийного режима')}
            setting="delay_emergency_mode_minutes"
            range={{ min: 2, max: 10, step: 1, unit }}
          />
        </>
      )}
      <NumberSetting
        holder={holder}
        title={translate('Время отключения')}
        setting="conf_crash.active_minutes"
        range={{ min: 1, max: 360, step: 5, unit }}
      />
      <NumberSetting
        holder={holder}
        title={translate('Период включения')}
        setting="conf_crash.period_minutes"
        range={{ min: 1, max: 360, step: 5, unit }}
      />
      <NumberSetting
        holder={holder}
        title={translate('Valve open for')}
        setting="conf_crash.mixer_open_percent"
        range={{ min: 0, max: 100, step: 10, unit: '%' }}
      />
      <NumberSetting
        holder={holder}
        title={translate('Coolant body setpoint')}
        setting="conf_crash.value_bypass"
        range={{ min: 0, max: 100, step: 1, unit: '°' }}
      />
    </Section>
  );
});

/** How a hot water tank is heated against legionella. */
export const AntilegionellaSection = observer(function AntilegionellaSection({ holder }: HolderProps) {
  const { record } = holder;
  if (circuitKind(record) !== 'hotWater') return null;
  return (
    <Section title={translate('Antilegionella')} look="card">
      <SwitchSetting holder={holder} title={translate('Включать режим')} setting="flags.antilegionella" />
      <NumberSetting
        holder={holder}
        title={translate('Heating temperature')}
        setting="antilegionella_hi_value"
        range={{ min: -40, max: 100, step: 1, unit: '°' }}
      />
      {hasFeature(record, 'extendedAntilegionella') && <LaunchRows holder={holder} />}
    </Section>
  );
});

const weekdays = ['Понедельник', 'Вторник', 'Среда', 'Четверг', 'Пятница', 'Суббота', 'Воскресенье'];
const hoursPerDay = 24;

const LaunchRows = observer(function LaunchRows({ holder }: HolderProps) {
  const { record } = holder;
  const hasMoreSettings = isFirmwareAtLeast(record, '2.5.0');
  const unit = translate('min');
  const startTitle = translate('Время запуска');
  return (
    <>
      <NumberSetting
        holder={holder}
        title={translate('Длительность прогрева')}
        setting="antilegionella_period.delay_minutes"
        range={hasMoreSettings ? { min: 0, max: 180, step: 15, unit } : { min: 0, max: 60, step: 5, unit }}
      />
      {hasMoreSettings && (
        <NumberSetting
          holder={holder}
          title={translate('Максимальное время работы')}
          setting="antilegionella_period.max_worktime_minutes"
          range={{ min: 0, max: 1440, step: 30, unit }}
        />
      )}
      <NumberSetting
        holder={holder}
        title={startTitle}
        setting="antilegionella_period.raraz_hour"
        range={{ min: 0, max: 23, step: 1, unit: translate('hour.short') }}
        wraps
      />
      <NumberSetting
        holder={holder}
        title={startTitle}
        setting="antilegionella_period.raraz_minute"
        range={{ min: 0, max: 59, step: 1, unit: translate('minute.short') }}
        wraps
      />
      <PeriodRow holder={holder} />
      {settingOf(record, 'antilegionella_period_hours') !== hoursPerDay && (
        <NamedSetting
          holder={holder}
          title={translate('День недели')}
          setting="antilegionella_period.week_day"
          names={new Map(weekdays.map((name, at) => [at + 1, translate(name)]))}
        />
      )}
      <Row title={translate('Следующий запуск: ')} value={antilegionellaNextLaunchText(record)} />
      <LaunchRow holder={holder} />
    </>
  );
});

const PeriodRow = observer(function PeriodRow({ holder }: HolderProps) {
  const navigator = useNavigator();
  const title = translate('Activation period');
  const hours = settingOf(holder.record, 'antilegionella_period_hours');
  const options = [
    { value: hoursPerDay, label: translate('Каждый день') },
    { value: 7 * hoursPerDay, label: translate('Каждую неделю') },
    { value: 14 * hoursPerDay, label: translate('Каждые 2 недели') },
    { value: 28 * hoursPerDay, label: translate('Каждые 4 недели') },
  ];
  const periodName = options.find(({ value }) => value === hours)?.label;
  return (
    <PickerRow
      title={title}
      value={periodName ?? (hours === undefined ? '' : `${hours} ${translate('hours')}`)}
      bound={bindProgramme(holder, 'antilegionella_period_hours')}
      pick={() => pickOption(navigator, { title, options, value: hours })}
      id="antilegionella.period"
    />
  );
});

const LaunchRow = observer(function LaunchRow({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { oldCabinet, notices } = app;
  const launch = async () => {
    const chosenAction = await showActions(navigator, {
      title: translate('Запустить режим "Aнтилегионелла" сейчас?'),
      actions: [{ id: 'launch', label: translate('Запустить') }],
      cancelLabel: translate('Cancel'),
    });
    if (chosenAction !== 'launch') return;
    const request = { params: { object_id: holder.id }, version: 1, quiet: true } as const;
    const isDone = await holder.changeBy({}, () =>
      oldCabinet.legacyRequest('v1/task/force_raraz_antilegionella', request),
    );
    if (isDone) notices.show({ title: translate('Команда отправлена.'), tone: 'success' });
  };
  return (
    <Row
      title={translate('Запустить сейчас')}
      isAction
      hidesChevron
      onPress={() => void launch()}
      id="antilegionella.launch"
    />
  );
});
