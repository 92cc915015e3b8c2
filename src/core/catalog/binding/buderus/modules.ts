import { isJsonMap } from '../../../json/json';
import { buderusModules } from '../../../model/buderusModules';
import { connected, offline, waitingForData } from '../../../model/systemStatus';
import { boilerBlock } from '../../../model/typeCode';
import { CloudObject } from '../../../objects/cloudObject';
import { catalogText } from '../../../texts/catalogTexts';
import { durationText } from '../../../texts/duration';
import { readableNumber } from '../../../texts/readableNumber';
import { catalogIfLoaded } from '../../catalog';
import { type ErrorFlag, errorFlags } from '../../statuses';

/** The parts of a Buderus installation: the block is the installation as a whole, the others are its modules. */
export type BuderusKind = 'block' | 'adapter' | 'boiler' | 'dhw' | 'fm458' | 'circuit' | 'fm447';

const kinds: Readonly<Record<number, BuderusKind>> = {
  [boilerBlock]: 'block',
  0x1028001: 'adapter',
  0x1028002: 'boiler',
  0x1028003: 'dhw',
  0x1028004: 'fm458',
  0x1028005: 'circuit',
  0x1028006: 'fm447',
};

export const buderusKind = (type: number): BuderusKind | undefined => kinds[type];

export const buderusText = (key: string, values?: Record<string, unknown>) => catalogText(`app.buderus${key}`, values);

export const noValueText = '—';

export function numberAt(object: CloudObject, path: string): number | undefined {
  const value = object.valueAt(path);
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
}

export const isSet = (object: CloudObject, path: string) => object.valueAt(path) === true;

/** Whether there is a link to the cloud and to the module. Otherwise its last values are outdated. */
export function isReporting(object: CloudObject): boolean {
  const status = numberAt(object, 'state.status');
  return status !== offline && status !== waitingForData;
}

/** "−5 °C", with a typographic minus. */
export function amountText(value: number | undefined, unit: string, decimals = 0): string {
  return value === undefined ? noValueText : `${signedText(value, decimals)} ${catalogText(unit)}`;
}

export const signedText = (value: number, decimals = 0) => readableNumber(value.toFixed(decimals).replaceAll('-', '−'));

/** Formats a counter of seconds. An implausible value becomes a dash. */
export function runtimeText(object: CloudObject, path: string): string {
  const seconds = numberAt(object, path);
  return seconds === undefined || Math.abs(seconds) > 1e11 ? noValueText : durationText(Math.trunc(seconds) * 1000);
}

const burnerStates = ['BurnerOff', 'BurnerFirst', 'BurnerSecond'];

export const burnerText = (boiler: CloudObject) =>
  buderusText(burnerStates[numberAt(boiler, 'dashboard.burner.state') ?? -1] ?? 'Unknown');

/** The state of the link between the controller and the installation when there is none. */
const noLink = 127;
const linkTexts: Readonly<Record<number, string>> = { 0: 'LinkRaraz', 1: 'LinkOk', [noLink]: 'LinkNone' };

/** Describes the connection between the controller and the installation. */
export function linkText(block: CloudObject): string {
  const text = linkTexts[numberAt(block, 'dashboard.connection.status') ?? -1];
  return text ? buderusText(text) : noValueText;
}

export interface Slot {
  /** The label on the device: "1" to "4" or "A". */
  label: string;
  errorPath: string;
  module: string;
  isFree: boolean;
  error?: string;
}

const defectiveModule = 0;
const noModule = 1;
const slotErrors = ['', 'UnknownModule', 'CanAddress', 'Mismatch', 'NoAnswer', 'Manual'];

/** The slots of an adapter and their modules. */
export const slotsOf = (adapter: CloudObject): Slot[] =>
  ['1', '2', '3', '4', 'a'].map((slot) => {
    const errorPath = `dashboard.slots.${slot}.error`;
    const code = numberAt(adapter, `dashboard.slots.${slot}.module`);
    const error = numberAt(adapter, errorPath);
    return {
      label: slot.toUpperCase(),
      errorPath,
      module: slotModuleText(code),
      isFree: code === noModule,
      error: error ? buderusText(`Slot${slotErrors[error] ?? 'ErrorCode'}`, { code: error }) : undefined,
    };
  });

function slotModuleText(code: number | undefined): string {
  if (code === undefined) return noValueText;
  if (code === defectiveModule) return buderusText('SlotDefective');
  if (code === noModule) return buderusText('SlotFree');
  return buderusModules[code] ?? buderusText('SlotModuleCode', { code });
}

/** A boiler in the cascade of an FM458 module. */
export interface CascadeBoiler {
  number: number;
  supply?: number;
  power?: number;
  errors: readonly string[];
  notes: readonly string[];
}

const boilerErrors = {
  no_connection: 'BoilerNoConnection',
  assignment_error: 'BoilerAssignment',
  blocked: 'BoilerBlocked',
};
const boilerNotes = {
  modulating: 'NoteModulating',
  two_stage: 'NoteTwoStage',
  control4000: 'NoteControl4000',
  dhw_valve: 'NoteDhwValve',
  flue_test: 'FlagFlueTest',
};

export const cascadeBoilers = (cascade: CloudObject): CascadeBoiler[] =>
  [1, 2, 3, 4, 5, 6, 7, 8].flatMap((number) => {
    const path = `dashboard.boilers.items.${number}`;
    if (!isJsonMap(cascade.valueAt(`${path}.flags`))) return [];
    const textsOfSetFlags = (flags: Readonly<Record<string, string>>) =>
      Object.entries(flags).flatMap(([flag, text]) =>
        isSet(cascade, `${path}.flags.${flag}`) ? buderusText(text) : [],
      );
    return {
      number,
      supply: numberAt(cascade, `${path}.supply`),
      power: numberAt(cascade, `${path}.power`),
      errors: textsOfSetFlags(boilerErrors),
      notes: textsOfSetFlags(boilerNotes),
    };
  });

export const boilerFaultText = ({ number }: CascadeBoiler, error: string) =>
  buderusText('CascadeBoilerError', { number, error });

/** Faults that the catalog's error flags don't cover, each with the path of its value. */
export function moduleFaults(object: CloudObject): ErrorFlag[] {
  switch (buderusKind(object.type)) {
    case 'block': {
      const path = 'dashboard.connection.status';
      const isLost = numberAt(object, 'state.status') === connected && numberAt(object, path) === noLink;
      return isLost ? [{ path, caption: buderusText('NoControllerLink') }] : [];
    }
    case 'adapter':
      return slotsOf(object).flatMap(({ label, errorPath, error }) =>
        error ? { path: errorPath, caption: buderusText('SlotError', { slot: label, error }) } : [],
      );
    case 'fm458':
      return cascadeBoilers(object).flatMap((boiler) =>
        boiler.errors.map((error) => ({
          path: `dashboard.boilers.items.${boiler.number}`,
          caption: boilerFaultText(boiler, error),
        })),
      );
    default:
      return [];
  }
}

/** The catalog's error flags that the object currently reports. */
export const catalogFaults = (object: CloudObject): string[] =>
  (catalogIfLoaded()?.view(object.type, errorFlags) ?? [])
    .filter(({ path }) => isSet(object, path))
    .map(({ caption }) => caption);

export const activeFaults = (object: CloudObject): string[] => [
  ...catalogFaults(object),
  ...moduleFaults(object).map(({ caption }) => caption),
];

const childEntries = (block: CloudObject) => {
  const children = block.valueAt('dashboard.children');
  return (Array.isArray(children) ? children : []).map((entry) => ({
    id: isJsonMap(entry) ? entry.id : entry,
    json: isJsonMap(entry) ? entry : undefined,
  }));
};

/** The number of modules in an installation, loaded or not. */
export const moduleCount = (block: CloudObject) =>
  childEntries(block).filter(({ id }) => typeof id === 'number').length;

/** The modules of an installation, in its order. Those that aren't loaded have only its own data on them. */
export const blockModules = (block: CloudObject): CloudObject[] =>
  childEntries(block).flatMap(({ id, json }) => {
    const loadedModule = block.relatedObjects.find((other) => other.id === id && other.id !== block.id);
    return loadedModule ?? (typeof json?.type === 'number' ? new CloudObject(json) : []);
  });
