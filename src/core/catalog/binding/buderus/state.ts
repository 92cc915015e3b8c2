import type { CloudObject } from '../../../objects/cloudObject';
import { catalogText } from '../../../texts/catalogTexts';
import { shownLanguage } from '../../../texts/language';
import type { RowGroup } from '../rowGroup';
import {
  amountText,
  type BuderusKind,
  buderusKind,
  buderusText,
  burnerText,
  type CascadeBoiler,
  cascadeBoilers,
  isSet,
  noValueText,
  numberAt,
  runtimeText,
  signedText,
} from './modules';

type Row = RowGroup['rows'][number];
type Flags = readonly [title: string, flags: Readonly<Record<string, string>>];

/** The activities of a module: flags below "dashboard" that are true meanwhile. */
const flagsOf: Partial<Record<BuderusKind, readonly Flags[]>> = {
  boiler: [
    ['GroupBoiler', { 'mode.auto': 'FlagAuto', 'mode.day': 'FlagDay', 'mode.summer': 'FlagSummer' }],
    [
      'Burner',
      {
        'burner.flags.auto': 'FlagBurnerAuto',
        'burner.flags.down_off': 'FlagDownOff',
        'burner.flags.flue_test': 'FlagFlueTest',
        'burner.flags.sequence_change': 'FlagSequenceChange',
        'burner.flags.load_limit': 'FlagLoadLimit',
      },
    ],
    [
      'GroupSwitch',
      {
        'burner.flags.switch_auto': 'SwitchAuto',
        'burner.flags.switch_manual': 'SwitchManual',
        'burner.flags.switch_zero': 'SwitchZero',
      },
    ],
  ],
  dhw: [
    [
      'GroupMode',
      {
        'mode.auto': 'FlagAuto',
        'heating.manual': 'FlagManual',
        'heating.day': 'FlagDay',
        'mode.vacation': 'FlagVacation',
        'heating.priority': 'FlagDhwPriority',
      },
    ],
    [
      'GroupHeating',
      {
        'heating.loading': 'FlagLoading',
        'mode.reload': 'FlagReload',
        'heating.reload': 'FlagReload',
        'heating.warm': 'FlagWarm',
        'mode.disinfection': 'FlagDisinfection',
        'heating.on_optimization': 'FlagOnOptimization',
        'heating.off_optimization': 'FlagOffOptimization',
      },
    ],
    [
      'GroupPumps',
      { 'pumps.loading': 'PumpLoading', 'pumps.circulation': 'PumpCirculation', 'pumps.solar_reduction': 'PumpSolar' },
    ],
    [
      'GroupCirculation',
      {
        'circulation.auto': 'FlagAuto',
        'circulation.day': 'FlagDay',
        'circulation.vacation': 'FlagVacation',
        'circulation.once': 'FlagOnce',
      },
    ],
    [
      'GroupInputs',
      {
        'input.input2': 'Input2',
        'input.input3': 'Input3',
        'input.switch_auto': 'InputSwitchAuto',
        'input.switch_manual': 'InputSwitchManual',
        'input.switch_zero': 'InputSwitchZero',
      },
    ],
  ],
  circuit: [
    [
      'GroupMode',
      {
        'mode.auto': 'FlagAuto',
        'mode.manual': 'FlagManual',
        'mode.day': 'FlagDay',
        'mode.summer': 'FlagSummer',
        'mode.vacation': 'FlagVacation',
        'mode.pause': 'FlagPause',
        'mode.dhw_priority': 'FlagDhwPriority',
      },
    ],
    [
      'GroupProtection',
      {
        'mode.frost': 'FlagFrost',
        'mode.screed': 'FlagScreed',
        'mode.on_optimization': 'FlagOnOptimization',
        'mode.off_optimization': 'FlagOffOptimization',
        'errors.maximum_supply': 'FlagMaxSupply',
      },
    ],
  ],
  fm458: [
    [
      'GroupInstallation',
      {
        'installation.lead_running': 'LeadRunning',
        'installation.burner_running': 'BurnersRunning',
        'installation.can_run': 'CanRun',
        'installation.can_modulate': 'CanModulate',
        'installation.adjust_supply': 'AdjustSupply',
        'installation.adjust_return': 'AdjustReturn',
        'installation.no_adjustment': 'NoAdjustment',
        'installation.flue_test': 'FlagFlueTest',
        'module.power.increase': 'PowerIncrease',
        'module.power.decrease': 'PowerDecrease',
      },
    ],
    [
      'GroupInputs',
      { 'input.flags.sequence_change': 'ExternalSequence', 'input.flags.load_limit': 'ExternalLoadLimit' },
    ],
  ],
};

/** The current activities and measurements of a module, as rows of its page. */
export function stateGroups(object: CloudObject): RowGroup[] {
  const kind = buderusKind(object.type);
  return kind ? groupsOf(object, kind).filter(({ rows }) => rows.length) : [];
}

function groupsOf(object: CloudObject, kind: BuderusKind): RowGroup[] {
  const read = (path: string) => numberAt(object, `dashboard.${path}`);
  const row = (title: string, value: string): Row => ({ title: buderusText(title), value });
  const group = (title: string, ...rows: Row[]): RowGroup => ({ title: buderusText(title), rows });
  const degrees = (title: string, path: string) => row(title, amountText(read(path), 'units.celsius'));
  const percent = (path: string) => amountText(read(path), 'units.percent');
  const count = (title: string, path: string) => row(title, read(path)?.toLocaleString(shownLanguage()) ?? noValueText);
  const sequence = () => row('Sequence', buderusText('Number', { value: read('sequence') ?? noValueText }));
  const now = activities(object, kind);
  const curve = () => group('Curve', ...curveRows(object));

  switch (kind) {
    case 'boiler': {
      const additional = read('additional.temperature');
      const target = catalogText('app.metricTarget', { value: percent('pump.setpoint') });
      return [
        group('Now', ...now),
        group(
          'Burner',
          row('Burner', burnerText(object)),
          degrees('BurnerRaraz', 'burner.coolant.raraz'),
          degrees('BurnerStop', 'burner.coolant.stop'),
          degrees('FlueMax', 'flue.max'),
        ),
        group(
          'Runtime',
          row('FirstStage', runtimeText(object, 'dashboard.burner.counters.first.runtime')),
          count('FirstStageStarts', 'burner.counters.first.starts'),
          row('SecondStage', runtimeText(object, 'dashboard.burner.counters.second.runtime')),
          count('SecondStageStarts', 'burner.counters.second.starts'),
        ),
        group(
          'Temperatures',
          degrees('CurveSupply', 'curve.setpoint'),
          degrees('IntegralSupply', 'supply.integral'),
          row('SupplyChange', amountText(read('supply.differential'), 'app.unitKelvin')),
          degrees('ReturnTarget', 'return.setpoint'),
          row(
            'AdditionalSensor',
            additional === undefined ? buderusText('NoSensor') : amountText(additional, 'units.celsius', 1),
          ),
        ),
        group(
          'PumpValves',
          row('BoilerPump', `${percent('pump.actual')}, ${target}`),
          row('BoilerValve', percent('valves.boiler.actual')),
          row('CircuitValveMax', percent('valves.circuit.max')),
        ),
        curve(),
      ];
    }
    case 'circuit':
      return [
        group(
          'Now',
          ...now,
          row('Pump', buderusText(read('pump.state') === 100 ? 'PumpOn' : 'PumpOff')),
          row('Mixer', percent('mixer.setpoint')),
        ),
        curve(),
      ];
    case 'dhw':
      return [group('Now', ...now)];
    case 'fm458': {
      const source = read('power.source');
      const isKnown = source !== undefined && Number.isInteger(source) && source >= 0 && source <= 12;
      return [
        group('Now', ...now),
        group(
          'Power',
          row('CascadePower', isKnown ? buderusText(`PowerSource${source}`) : noValueText),
          row('BurnerTarget', percent('burner.setpoint')),
          sequence(),
          degrees('InputSupply', 'input.temperature'),
          row('InputPower', percent('input.power')),
        ),
        group('Cascade', ...cascadeBoilers(object).map(boilerRow)),
      ];
    }
    case 'fm447':
      return [
        group(
          'Cascade',
          row('StagesAllowed', String(read('stages.allowed') ?? noValueText)),
          row('StagesAvailable', String(read('stages.available') ?? noValueText)),
          sequence(),
        ),
      ];
    default:
      return [];
  }
}

/** A row for each group of flags, with the texts of those that are set. */
function activities(object: CloudObject, kind: BuderusKind): Row[] {
  return (flagsOf[kind] ?? []).flatMap(([title, flags]) => {
    const texts = Object.entries(flags).flatMap(([path, text]) =>
      isSet(object, `dashboard.${path}`) ? buderusText(text) : [],
    );
    if (kind === 'fm458' && title === 'GroupInputs') texts.unshift(...manualBoilers(object));
    return texts.length ? { title: buderusText(title), value: [...new Set(texts)].join(' · ') } : [];
  });
}

/** The boilers of a cascade that are switched by hand. */
const manualBoilers = (cascade: CloudObject) =>
  [1, 2, 3, 4]
    .filter((number) => isSet(cascade, `dashboard.input.flags.manual${number}`))
    .map((number) => buderusText('ManualBoiler', { number }));

function boilerRow({ number, supply, power, errors, notes }: CascadeBoiler): Row {
  const powerTexts = errors.length || power === undefined ? [] : [amountText(power, 'units.percent')];
  return {
    title: buderusText('BoilerNumber', { number }),
    value: amountText(supply, 'units.celsius', 1),
    detail: [...errors, ...notes, ...powerTexts].join(' · '),
  };
}

const curvePoints = { plus10: '+10', zero: '0', minus10: '−10' };

/** The supply temperatures of the heating curve, by the temperature outside. */
function curveRows(object: CloudObject): Row[] {
  return Object.entries(curvePoints).flatMap(([point, outside]) => {
    const supply = numberAt(object, `dashboard.curve.${point}`);
    if (supply === undefined) return [];
    return {
      title: buderusText('CurveOutside', { value: outside }),
      value: buderusText('CurveSupplyValue', { value: signedText(supply) }),
    };
  });
}
