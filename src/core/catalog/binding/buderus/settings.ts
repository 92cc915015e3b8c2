import type { CloudObject } from '../../../objects/cloudObject';
import { catalogText } from '../../../texts/catalogTexts';
import { shownLanguage } from '../../../texts/language';
import type { RowGroup } from '../rowGroup';
import {
  amountText,
  type BuderusKind,
  buderusKind,
  buderusText,
  isSet,
  noValueText,
  numberAt,
  signedText,
} from './modules';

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

  text = (path: string) => String(this.number(path) ?? noValueText);
  amount = (path: string, unit: string, decimals = 0) => amountText(this.number(path), unit, decimals);
  degrees = (path: string, decimals = 0) => this.amount(path, 'units.celsius', decimals);
  kelvins = (path: string, decimals = 0) => this.amount(path, 'app.unitKelvin', decimals);
  onOff = (path: string) => buderusText(this.isOn(path) ? 'On' : 'Off');
  yesNo = (path: string) => buderusText(this.isOn(path) ? 'Yes' : 'No');

  /** The name of a code, or the code itself if it has no name. */
  choice(names: string, path: string, count: number, first = 0): string {
    const code = this.number(path);
    if (code === undefined) return noValueText;
    const isKnown = Number.isInteger(code) && code >= first && code < first + count;
    return isKnown ? buderusText(names + code) : buderusText('Code', { code });
  }

  range(path: string): string {
    const ends = ['min', 'max'].map((end) => this.number(`${path}.${end}`));
    const texts = ends.map((value) => (value === undefined ? noValueText : signedText(value)));
    return `${texts.join(' … ')} ${catalogText('units.celsius')}`;
  }

  hour(path: string): string {
    const hour = this.number(path);
    return hour === undefined ? noValueText : `${String(hour).padStart(2, '0')}:00`;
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
    return Number.isNaN(date.getTime()) ? noValueText : date.toLocaleDateString(shownLanguage(), { timeZone: 'UTC' });
  }
}

const row = (title: string, value: string, description?: string): Row => ({
  title: buderusText(title),
  value,
  description: description && buderusText(description),
});
const group = (title: string, ...rows: (Row | false)[]): RowGroup => ({
  title: buderusText(title),
  rows: rows.filter((one) => one !== false),
});

const notices = (read: Reader) =>
  group(
    'JournalNotifications',
    row('Journal', read.onOff('global.journal')),
    row('AlarmNotifications', read.onOff('notifications.alarm')),
    row('NormaNotifications', read.onOff('notifications.norma')),
  );

const groupsOf: Readonly<Record<BuderusKind, (read: Reader) => RowGroup[]>> = {
  block: (read) => [
    group('Connection', row('CanAddress', read.text('can.address')), row('Clock', read.date('clock.timestamp.value'))),
  ],

  adapter: (read) => [
    group(
      'OutsideBuilding',
      row('OutsideMin', read.degrees('outside.min'), 'OutsideMinDescription'),
      row('Insulation', read.choice('Insulation', 'building.insulation', 3), 'InsulationDescription'),
      row('ClockSource', read.choice('ClockSource', 'clock.source', 4)),
    ),
    group('Thresholds', row('OutsideThreshold', read.range('monitoring.outside'))),
    notices(read),
  ],

  boiler: (read) => [
    group(
      'BoilerSection',
      row('BoilerType', read.choice('BoilerType', 'boiler.type', 5, 1)),
      row('Mode', read.choice('BoilerMode', 'boiler.mode', 3)),
      row('BoilerTemperature', read.range('boiler.coolant')),
      row('BurnerMinRuntime', read.amount('burner.runtime.min', 'units.seconds')),
      row('PumpActivation', read.degrees('pump.activation.temperature')),
      row(
        'FlueLimit',
        read.number('flue.limit.mode') === 1 ? read.degrees('flue.limit.temperature') : buderusText('No'),
      ),
    ),
    group(
      'Curve',
      row('Design', read.degrees('curve.design'), 'DesignDescription'),
      row('CurveMin', read.degrees('curve.min')),
      row('Reduction', read.kelvins('curve.reduction')),
      row('Season', read.season('curve.season')),
    ),
    notices(read),
  ],

  dhw: (read) => [
    group(
      'DhwSection',
      row('Dhw', read.onOff('enabled')),
      row('Mode', read.choice('DhwMode', 'mode', 3)),
      row('DhwSetpoint', read.degrees('dhw.setpoint')),
      row('DhwMax', read.degrees('dhw.max')),
      row('Hysteresis', read.kelvins('dhw.hysteresis'), 'HysteresisDescription'),
      row('BoilerIncrease', read.kelvins('boiler.increase'), 'DhwIncreaseDescription'),
    ),
    group(
      'Disinfection',
      row('Disinfection', read.onOff('disinfection.enabled')),
      ...(read.isOn('disinfection.enabled')
        ? [
            row('DisinfectionTemperature', read.degrees('disinfection.temperature')),
            row(
              'Day',
              read.number('disinfection.day') === 7
                ? buderusText('Daily')
                : read.choice('Weekday', 'disinfection.day', 7),
            ),
            row('Time', read.hour('disinfection.hour')),
          ]
        : []),
    ),
    group(
      'Circulation',
      row('CirculationMode', read.choice('DhwMode', 'circulation.mode', 3)),
      row('CirculationStarts', circulationStarts(read)),
    ),
    group(
      'Heating',
      row(
        'DailyHeating',
        read.number('daily.schedule.mode') === 1
          ? buderusText('DailyAt', { time: read.hour('daily.schedule.hour') })
          : buderusText('DailyOff'),
      ),
      row('HeatingTimeout', read.amount('daily.timeout', 'units.minute')),
      row('ResidualHeat', read.onOff('optimization.residual')),
      row('RarazOptimization', read.onOff('optimization.raraz')),
    ),
    group('Thresholds', row('DhwSetpoint', read.range('monitoring.dhw'))),
    notices(read),
  ],

  circuit: (read) => [
    group(
      'ModeRoom',
      row('Mode', read.choice('CircuitMode', 'mode', 3)),
      row('RoomDay', read.degrees('room.day', 1)),
      row('RoomNight', read.degrees('room.night', 1)),
      row('RoomCorrection', read.kelvins('room.correction', 1)),
    ),
    group(
      'Curve',
      row('HeatingSystem', read.choice('HeatingType', 'heating.type', 7)),
      row('Design', read.degrees('curve.design'), 'DesignDescription'),
      row('SupplyRange', read.range('supply')),
      row('Season', read.season('season')),
    ),
    group(
      'ReductionProtection',
      row('NightReduction', read.choice('ReductionType', 'regulation.mode', 4)),
      read.number('regulation.mode') === 3 && row('OutsideHold', read.degrees('protection.outside')),
      row(
        'ReductionCancel',
        read.number('reduction.mode') === 1 ? read.degrees('reduction.temperature') : buderusText('ReductionNever'),
      ),
      row('Frost', read.degrees('protection.frost')),
      row('Vacation', read.choice('ReductionType', 'vacation.mode', 4)),
    ),
    group(
      'MixerBoiler',
      row('Servo', read.yesNo('servo.enabled')),
      read.isOn('servo.enabled') && row('ServoTime', read.amount('servo.seconds', 'units.seconds')),
      row('DhwPriority', read.onOff('dhw.priority')),
      row('BoilerIncrease', read.kelvins('boiler.increase')),
      row('Annotation', read.choice('Annotation', 'annotation', 8)),
    ),
    group('Thresholds', row('Supply', read.range('monitoring.supply')), row('Room', read.range('monitoring.room'))),
    notices(read),
  ],

  fm458: (read) => [
    group(
      'Cascade',
      row('BoilerCount', String(boilerCount(read))),
      row('Hydraulics', read.yesNo('hydraulics.separated')),
      row('SystemMax', read.degrees('temperature.max')),
      row('LoadLimit', read.choice('LoadMode', 'load.mode', 3)),
    ),
    rotation(
      read,
      read.number('rotation.order') === 1 && row('RotationPeriod', read.amount('rotation.period', 'units.hour')),
    ),
    runout(read),
    group(
      'SequenceSection',
      ...['a', 'b', 'c', 'd'].map((letter) => ({
        title: buderusText('BoilerLetter', { letter: letter.toUpperCase() }),
        value:
          read.number(`sequence.${letter}.mode`) === 1 ? read.text(`sequence.${letter}.minutes`) : buderusText('Auto'),
      })),
    ),
    thresholds(
      read,
      Array.from({ length: Math.min(Math.max(boilerCount(read), 0), 8) }, (_, index) => ({
        title: buderusText('BoilerSupplyThreshold', { number: index + 1 }),
        value: read.range(`monitoring.boilers.${index + 1}`),
      })),
    ),
    notices(read),
  ],

  fm447: (read) => [
    group(
      'Cascade',
      row('BoilerCount', String(boilerCount(read))),
      row('Hydraulics', read.yesNo('hydraulics.separated')),
      row('LoadLimit', read.choice('LoadMode', 'load.mode', 3)),
    ),
    rotation(read),
    runout(read),
    group('SequenceSection', row('Sequence', buderusText('Number', { value: read.text('sequence') }))),
    thresholds(read),
    notices(read),
  ],
};

function circulationStarts(read: Reader): string {
  const mode = read.number('circulation.auto.mode');
  if (mode === 0) return buderusText('CirculationOff');
  return mode === 2
    ? buderusText('CirculationAlways')
    : buderusText('CirculationPerHour', { count: read.text('circulation.auto.starts') });
}

const boilerCount = (read: Reader) => read.number('boilers.count') ?? 0;

const rotation = (read: Reader, period: Row | false = false) =>
  group(
    'Rotation',
    row('RotationOrder', read.choice('RotationOrder', 'rotation.order', 5)),
    row('RotationMode', read.choice('RotationMode', 'rotation.mode', 2, 1)),
    period,
  );

const runout = (read: Reader) =>
  group('PumpRunout', row('LeadPump', read.runout('pumps.lead')), row('SlavePumps', read.runout('pumps.slave')));

const thresholds = (read: Reader, ofBoilers: readonly Row[] = []) =>
  group(
    'Thresholds',
    row('CascadeSupply', read.range('monitoring.supply')),
    row('CascadeReturn', read.range('monitoring.return')),
    ...ofBoilers,
  );
