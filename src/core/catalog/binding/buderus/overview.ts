import type { CloudObject } from '../../../objects/cloudObject';
import { readableNumber } from '../../../texts/readableNumber';
import { objectStatus } from '../status';
import {
  activeFaults,
  boilerFaultText,
  buderusKind,
  type BuderusKind,
  buderusText,
  burnerText,
  cascadeBoilers,
  catalogFaults,
  isReporting,
  isSet,
  noValueText,
  numberAt,
} from './modules';
import { faultsOrState, isOffline } from './tone';

/** Sums up what a module does now. */
export function moduleSummary(object: CloudObject): string {
  const count = (path: string) => numberAt(object, path) ?? noValueText;
  switch (buderusKind(object.type)) {
    case 'fm458':
      return buderusText('BoilersWorking', {
        active: count('dashboard.boilers.active'),
        total: count('dashboard.boilers.available'),
      });
    case 'fm447':
      return buderusText('StagesWorking', {
        allowed: count('dashboard.stages.allowed'),
        total: count('dashboard.stages.available'),
      });
    case 'boiler':
      return buderusText('BurnerMode', { state: burnerText(object).toLowerCase() });
    case 'dhw':
      return joined(regulation(object), isSet(object, 'dashboard.heating.loading') && 'HeatingNow');
    case 'circuit':
      return joined(
        regulation(object),
        isSet(object, 'dashboard.mode.day') ? 'DayNow' : 'NightNow',
        isSet(object, 'dashboard.mode.summer') && 'SummerNow',
      );
    default:
      return '';
  }
}

const regulation = (object: CloudObject) => (isSet(object, 'dashboard.mode.auto') ? 'FlagAuto' : 'FlagManual');

const joined = (...keys: (string | false)[]) =>
  keys.flatMap((key) => (key === false ? [] : buderusText(key))).join(' · ');

/** The suffix " · 62 %" for a modulating burner. */
export function modulationText(boiler: CloudObject, write: (value: number) => string = String): string {
  const modulation = numberAt(boiler, 'dashboard.burner.modulation.actual');
  return modulation ? ` · ${readableNumber(write(modulation))} %` : '';
}

export interface BlockFault {
  module: string;
  text: string;
  /** The individual faults behind the text. */
  detail: string;
}

/** The current faults of an installation, module by module. */
export function blockFaults(block: CloudObject, modules: readonly CloudObject[]): BlockFault[] {
  if (isOffline(block)) return [];
  const blockOwnFaults = activeFaults(block).map((text) => faultOf(block, text));
  return [...blockOwnFaults, ...modules.flatMap(faultsOf)];
}

const faultOf = ({ name }: CloudObject, text: string, detail = `${name}: ${text}`): BlockFault => ({
  module: name,
  text,
  detail,
});

function faultsOf(module: CloudObject): BlockFault[] {
  if (buderusKind(module.type) !== 'fm458' || !isReporting(module))
    return faultsOrState(module).map((text) => faultOf(module, text));
  const boilers = cascadeBoilers(module).filter(({ errors }) => errors.length);
  const lines = boilers.map((boiler) => boilerFaultText(boiler, boiler.errors[0]!));
  const faults = catalogFaults(module).map((text) => faultOf(module, text));
  if (lines.length < 2) return [...faults, ...lines.map((line) => faultOf(module, line))];
  const text = buderusText('CascadeBoilersFaults', { numbers: rangesText(boilers.map(({ number }) => number)) });
  return [...faults, faultOf(module, text, [module.name, ...lines].join('\n'))];
}

/** Such as "1–3, 5, 6". */
export function rangesText(numbers: readonly number[]): string {
  const runs: number[][] = [];
  for (const number of numbers.toSorted((one, other) => one - other)) {
    const run = runs.at(-1);
    if (run?.at(-1) === number - 1) run.push(number);
    else runs.push([number]);
  }
  return runs.map((run) => (run.length > 2 ? `${run[0]}–${run.at(-1)}` : run.join(', '))).join(', ');
}

const firstOf = (modules: readonly CloudObject[], ...kinds: BuderusKind[]) => {
  for (const kind of kinds) {
    const found = modules.find(({ type }) => buderusKind(type) === kind);
    if (found) return found;
  }
  return undefined;
};

/** Sums up how much of an installation is running. */
export function blockSummary(block: CloudObject, modules: readonly CloudObject[]): string {
  const heatModule = isOffline(block) ? undefined : firstOf(modules, 'fm458', 'fm447', 'boiler');
  if (!heatModule) return objectStatus(block).label;
  return moduleSummary(heatModule) + (buderusKind(heatModule.type) === 'boiler' ? modulationText(heatModule) : '');
}

export interface ModuleValue {
  caption: string;
  value: number | undefined;
}

/** The main temperatures of an installation. */
export function installationValues(modules: readonly CloudObject[]): ModuleValue[] {
  const read = (module: CloudObject | undefined, path: string) => module && numberAt(module, `dashboard.${path}`);
  const adapter = firstOf(modules, 'adapter');
  const heatModule = firstOf(modules, 'fm458', 'fm447');
  const hotWater = firstOf(modules, 'dhw');
  const supplies = [heatModule, adapter, firstOf(modules, 'boiler')].map((module) => read(module, 'supply.actual'));
  return [
    { caption: buderusText('Outside'), value: read(adapter, 'outside.raw') },
    { caption: buderusText('Supply'), value: supplies.find((value) => value !== undefined) },
    ...(hotWater
      ? [{ caption: buderusText('Dhw'), value: read(hotWater, 'dhw.actual') }]
      : heatModule
        ? [{ caption: buderusText('Return'), value: read(heatModule, 'return.actual') }]
        : []),
  ];
}

/** A boiler, or all burner stages together, with its current power. */
export interface HeatSource {
  key: string;
  label: string;
  /** In percent. */
  power?: number;
  text: string;
  error?: string;
}

/** The heat sources of an installation. If it has a cascade, only those of the cascade. */
export function heatSources(block: CloudObject, modules: readonly CloudObject[]): HeatSource[] {
  const errorIfOnline = (error: string | undefined) => (isOffline(block) ? undefined : error);
  const powerText = (power: number | undefined) => `${readableNumber(String(power ?? noValueText))} %`;
  const cascade = firstOf(modules, 'fm458');
  if (cascade)
    return cascadeBoilers(cascade).map(({ number, power, errors }) => ({
      key: `cascade-${number}`,
      label: buderusText('BoilerNumber', { number }),
      power,
      text: powerText(power),
      error: errorIfOnline(errors[0]),
    }));
  const stages = firstOf(modules, 'fm447');
  if (stages) {
    const allowed = numberAt(stages, 'dashboard.stages.allowed');
    const available = numberAt(stages, 'dashboard.stages.available');
    const power = allowed !== undefined && available ? (allowed / available) * 100 : undefined;
    const text = buderusText('OfTotal', { value: allowed ?? noValueText, total: available ?? noValueText });
    return [{ key: 'stages', label: buderusText('Stages'), power, text }];
  }
  return modules
    .filter(({ type }) => buderusKind(type) === 'boiler')
    .map((boiler) => {
      const power = numberAt(boiler, 'dashboard.burner.modulation.actual');
      const error = errorIfOnline(faultsOrState(boiler)[0]);
      return { key: `boiler-${boiler.id}`, label: boiler.name, power, text: powerText(power), error };
    });
}
