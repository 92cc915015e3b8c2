import type { CloudObject } from '../../../objects/cloudObject';
import { catalogText } from '../../../texts/catalogTexts';
import { shownLanguage } from '../../../texts/language';
import type { RowGroup } from '../rowGroup';
import { amountText, type BuderusKind, buderusKind, buderusText, isSet, none, numberAt, signedText } from './modules';

type Row = RowGroup['rows'][number];

/** A module's settings, which only its own control unit can change. */
export function settingsGroups(object: CloudObject): RowGroup[] {
  const kind = buderusKind(object.type);
  return kind ? groupsOf[kind](new Reader(object)) : [];
}

/** Reads values below "settings" and formats them for rows. */
class Reader {
  constructor(private readonly object: CloudObject) {}

  number = (path: string) => numberAt(this.object, `settings.${path}`);
  isOn = (path: string) => isSet(this.object, `settings.${path}`);

  text = (path: string) => String(this.number(path) ?? none);
  amount = (path: string, unit: string, decimals = 0) => amountText(this.number(path), unit, decimals);
  degrees = (path: string, decimals = 0) => this.amount(path, 'units.celsius', decimals);
  kelvins = (path: string, decimals = 0) => this.amount(path, 'app.unitKelvin', decimals);
  onOff = (path: string) => buderusText(this.isOn(path) ? 'On' : 'Off');
  yesNo = (path: string) => buderusText(this.isOn(path) ? 'Yes' : 'No');

  /** The name of a code, or the code itself if it has no name. */
  choice(names: string, path: string, count: number, first = 0): string {
    const code = this.number(path);
    if (code === undefined) return none;
    const isKnown = Number.isInteger(code) && code >= first && code < first + count;
    return isKnown ? buderusText(names + code) : buderusText('Code', { code });
  }

  range(path: string): string {
    const ends = ['min', 'max'].map((end) => this.number(`${path}.${end}`));
    const texts = ends.map((value) => (value === undefined ? none : signedText(value)));
    return `${texts.join(' … ')} ${catalogText('units.celsius')}`;
  }

  hour(path: string): string {
    const hour = this.number(path);
    return hour === undefined ? none : `${String(hour).padStart(2, '0')}:00`;
  }

  season(path: string): string {
    const mode = this.number(`${path}.mode`);
    if (mode === 0) return buderusText('SummerAlways');
    return mode === 2
      ? buderusText('WinterAlways')
      : buderusText('SeasonAt', { value: this.degrees(`${path}.temperature`) });
  }

  runout(path: string): string {
    const isEndless = this.number(`${path}.mode`) === 1;
    return isEndless ? buderusText('RunoutAlways') : this.amount(`${path}.runout`, 'units.minute');
  }

  /** Formats seconds since 1970 as the date that the control unit shows. */
  date(path: string): string {
    const date = new Date((this.number(path) ?? Number.NaN) * 1000);
    return Number.isNaN(date.getTime()) ? none : date.toLocaleDateString(shownLanguage(), { timeZone: 'UTC' });
  }
}

const row = (title: string, value: string, detail?: string): Row => ({
  title: buderusText(title),
  value,
  detail: detail && buderusText(detail),
});
const group = (title: string, ...rows: (Row | false)[]): RowGroup => ({
  title: buderusText(title),
  rows: rows.filter((one) => one !== false),
});

const notices = (at: Reader) =>
  group(
    'JournalNotifications',
    row('Journal', at.onOff('global.journal')),
    row('AlarmNotifications', at.onOff('notifications.alarm')),
    row('NormaNotifications', at.onOff('notifications.norma')),
  );

const groupsOf: Readonly<Record<BuderusKind, (at: Reader) => RowGroup[]>> = {
  block: (at) => [
    group('Connection', row('CanAddress', at.text('can.address')), row('Clock', at.date('clock.timestamp.value'))),
  ],

  adapter: (at) => [
    group(
      'OutsideBuilding',
      row('OutsideMin', at.degrees('outside.min'), 'OutsideMinDescription'),
      row('Insulation', at.choice('Insulation', 'building.insulation', 3), 'InsulationDescription'),
      row('ClockSource', at.choice('ClockSource', 'clock.source', 4)),
    ),
    group('Thresholds', row('OutsideThreshold', at.range('monitoring.outside'))),
    notices(at),
  ],

  boiler: (at) => [
    group(
      'BoilerSection',
      row('BoilerType', at.choice('BoilerType', 'boiler.type', 5, 1)),
      row('Mode', at.choice('BoilerMode', 'boiler.mode', 3)),
      row('BoilerTemperature', at.range('boiler.coolant')),
      row('BurnerMinRuntime', at.amount('burner.runtime.min', 'units.seconds')),
      row('PumpActivation', at.degrees('pump.activation.temperature')),
      row('FlueLimit', at.number('flue.limit.mode') === 1 ? at.degrees('flue.limit.temperature') : buderusText('No')),
    ),
    group(
      'Curve',
      row('Design', at.degrees('curve.design'), 'DesignDescription'),
      row('CurveMin', at.degrees('curve.min')),
      row('Reduction', at.kelvins('curve.reduction')),
      row('Season', at.season('curve.season')),
    ),
    notices(at),
  ],

  dhw: (at) => [
    group(
      'DhwSection',
      row('Dhw', at.onOff('enabled')),
      row('Mode', at.choice('DhwMode', 'mode', 3)),
      row('DhwSetpoint', at.degrees('dhw.setpoint')),
      row('DhwMax', at.degrees('dhw.max')),
      row('Hysteresis', at.kelvins('dhw.hysteresis'), 'HysteresisDescription'),
      row('BoilerIncrease', at.kelvins('boiler.increase'), 'DhwIncreaseDescription'),
    ),
    group(
      'Disinfection',
      row('Disinfection', at.onOff('disinfection.enabled')),
      ...(at.isOn('disinfection.enabled')
        ? [
            row('DisinfectionTemperature', at.degrees('disinfection.temperature')),
            row(
              'Day',
              at.number('disinfection.day') === 7 ? buderusText('Daily') : at.choice('Weekday', 'disinfection.day', 7),
            ),
            row('Time', at.hour('disinfection.hour')),
          ]
        : []),
    ),
    group(
      'Circulation',
      row('CirculationMode', at.choice('DhwMode', 'circulation.mode', 3)),
      row('CirculationStarts', circulationStarts(at)),
    ),
    group(
      'Heating',
      row(
        'DailyHeating',
        at.number('daily.schedule.mode') === 1
          ? buderusText('DailyAt', { time: at.hour('daily.schedule.hour') })
          : buderusText('DailyOff'),
      ),
      row('HeatingTimeout', at.amount('daily.timeout', 'units.minute')),
      row('ResidualHeat', at.onOff('optimization.residual')),
      row('RarazOptimization', at.onOff('optimization.raraz')),
    ),
    group('Thresholds', row('DhwSetpoint', at.range('monitoring.dhw'))),
    notices(at),
  ],

  circuit: (at) => [
    group(
      'ModeRoom',
      row('Mode', at.choice('CircuitMode', 'mode', 3)),
      row('RoomDay', at.degrees('room.day', 1)),
      row('RoomNight', at.degrees('room.night', 1)),
      row('RoomCorrection', at.kelvins('room.correction', 1)),
    ),
    group(
      'Curve',
      row('HeatingSystem', at.choice('HeatingType', 'heating.type', 7)),
      row('Design', at.degrees('curve.design'), 'DesignDescription'),
      row('SupplyRange', at.range('supply')),
      row('Season', at.season('season')),
    ),
    group(
      'ReductionProtection',
      row('NightReduction', at.choice('ReductionType', 'regulation.mode', 4)),
      at.number('regulation.mode') === 3 && row('OutsideHold', at.degrees('protection.outside')),
      row(
        'ReductionCancel',
        at.number('reduction.mode') === 1 ? at.degrees('reduction.temperature') : buderusText('ReductionNever'),
      ),
      row('Frost', at.degrees('protection.frost')),
      row('Vacation', at.choice('ReductionType', 'vacation.mode', 4)),
    ),
    group(
      'MixerBoiler',
      row('Servo', at.yesNo('servo.enabled')),
      at.isOn('servo.enabled') && row('ServoTime', at.amount('servo.seconds', 'units.seconds')),
      row('DhwPriority', at.onOff('dhw.priority')),
      row('BoilerIncrease', at.kelvins('boiler.increase')),
      row('Annotation', at.choice('Annotation', 'annotation', 8)),
    ),
    group('Thresholds', row('Supply', at.range('monitoring.supply')), row('Room', at.range('monitoring.room'))),
    notices(at),
  ],

  fm458: (at) => [
    group(
      'Cascade',
      row('BoilerCount', String(boilerCount(at))),
      row('Hydraulics', at.yesNo('hydraulics.separated')),
      row('SystemMax', at.degrees('temperature.max')),
      row('LoadLimit', at.choice('LoadMode', 'load.mode', 3)),
    ),
    rotation(
      at,
      at.number('rotation.order') === 1 && row('RotationPeriod', at.amount('rotation.period', 'units.hour')),
    ),
    runout(at),
    group(
      'SequenceSection',
      ...['a', 'b', 'c', 'd'].map((letter) => ({
        title: buderusText('BoilerLetter', { letter: letter.toUpperCase() }),
        value: at.number(`sequence.${letter}.mode`) === 1 ? at.text(`sequence.${letter}.minutes`) : buderusText('Auto'),
      })),
    ),
    thresholds(
      at,
      Array.from({ length: Math.min(Math.max(boilerCount(at), 0), 8) }, (_, index) => ({
        title: buderusText('BoilerSupplyThreshold', { number: index + 1 }),
        value: at.range(`monitoring.boilers.${index + 1}`),
      })),
    ),
    notices(at),
  ],

  fm447: (at) => [
    group(
      'Cascade',
      row('BoilerCount', String(boilerCount(at))),
      row('Hydraulics', at.yesNo('hydraulics.separated')),
      row('LoadLimit', at.choice('LoadMode', 'load.mode', 3)),
    ),
    rotation(at),
    runout(at),
    group('SequenceSection', row('Sequence', buderusText('Number', { value: at.text('sequence') }))),
    thresholds(at),
    notices(at),
  ],
};

function circulationStarts(at: Reader): string {
  const mode = at.number('circulation.auto.mode');
  if (mode === 0) return buderusText('CirculationOff');
  return mode === 2
    ? buderusText('CirculationAlways')
    : buderusText('CirculationPerHour', { count: at.text('circulation.auto.starts') });
}

const boilerCount = (at: Reader) => at.number('boilers.count') ?? 0;

const rotation = (at: Reader, period: Row | false = false) =>
  group(
    'Rotation',
    row('RotationOrder', at.choice('RotationOrder', 'rotation.order', 5)),
    row('RotationMode', at.choice('RotationMode', 'rotation.mode', 2, 1)),
    period,
  );

const runout = (at: Reader) =>
  group('PumpRunout', row('LeadPump', at.runout('pumps.lead')), row('SlavePumps', at.runout('pumps.slave')));

const thresholds = (at: Reader, ofBoilers: readonly Row[] = []) =>
  group(
    'Thresholds',
    row('CascadeSupply', at.range('monitoring.supply')),
    row('CascadeReturn', at.range('monitoring.return')),
    ...ofBoilers,
  );
