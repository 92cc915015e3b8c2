import type { JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import {
  integerIn,
  integersIn,
  mapIn,
  mapsIn,
  needed,
  numberIn,
  settingsIn,
  textForm,
  textIn,
  textFormIn,
} from './members';

export interface StatusEntry {
  code: number;
  /** Such as "noConnection", or the code as text. */
  name: string;
  label: string;
  hasReading: boolean;
  /** Whether the user can change the state's name or colour. */
  isCustomizable: boolean;
}

/** The states that objects of a type can report, by code. */
export const statusTable: TypeView<ReadonlyMap<number, StatusEntry>> = {
  empty: new Map(),
  build: (config, { catalog: { states }, text }) => {
    const withReading = new Set(integersIn(config, 'statusesWithValue'));
    const customizable = new Set(
      customizationPaths(config).flatMap((path) => {
        const code = /^customization\.(?:name|color)\.(\d+)$/.exec(path)?.[1];
        return code === undefined ? [] : Number(code);
      }),
    );
    const codes = new Set([...states.keys(), ...withReading, ...customizable]);
    const entry = (code: number): StatusEntry => {
      const state = states.get(code);
      return {
        code,
        name: state?.name ?? String(code),
        label: state ? text(state.key) : String(code),
        hasReading: withReading.has(code),
        isCustomizable: customizable.has(code),
      };
    };
    return new Map(Array.from(codes, (code) => [code, entry(code)]));
  },
};

const customizationPaths = (config: JsonMap): string[] =>
  settingsIn(config)
    .map((entry) => textFormIn(entry, 'path') ?? '')
    .filter((path) => path.startsWith('customization.'));

/** The format of a type's reading, and what the user can customise. */
export interface StatusInfo {
  hasSwitch: boolean;
  hasCustomNames: boolean;
  hasCustomColors: boolean;
  /** Whether the unit is stored in the object. */
  hasCustomUnit: boolean;
  hasValue: boolean;
  precision?: number;
  unitKind?: 'percent' | 'temperature' | 'custom';
  unit: string;
}

const unitKinds = { 'units.percent': 'percent', 'units.celsius': 'temperature' } as const;
const unitSigns = { percent: '%', temperature: '°C', custom: '' };

export const statusInfo: TypeView<StatusInfo> = {
  empty: {
    hasSwitch: false,
    hasCustomNames: false,
    hasCustomColors: false,
    hasCustomUnit: false,
    hasValue: false,
    unit: '',
  },
  build: (config, { text }) => {
    const paths = customizationPaths(config);
    const value = mapIn(config, 'value');
    const unit = textFormIn(value ?? {}, 'unit') ?? '';
    const unitKind = value && (unitKinds[unit as keyof typeof unitKinds] ?? 'custom');
    return {
      hasSwitch: config.switch != null,
      hasCustomNames: paths.some((path) => path.startsWith('customization.name.')),
      hasCustomColors: paths.some((path) => path.startsWith('customization.color.')),
      hasCustomUnit: value?.customUnit === true,
      hasValue: value !== undefined,
      precision: value && integerIn(value, 'precision'),
      unitKind,
      unit: (unit && text(unit).trim()) || (unitKind ? unitSigns[unitKind] : ''),
    };
  },
};

/** What tiles need to know about a type in addition to its readings. */
export interface Presentation {
  kind: string;
  activeStatuses: readonly number[];
  onStatuses: readonly number[];
  hasSwitch: boolean;
  switchIcon: string;
  /** Text keys of the working modes, by value. */
  modeLabels: ReadonlyMap<number, string>;
}

export const presentation: TypeView<Presentation> = {
  empty: {
    kind: 'none',
    activeStatuses: [],
    onStatuses: [],
    hasSwitch: false,
    switchIcon: '',
    modeLabels: new Map(),
  },
  build: (config) => {
    const widget = mapIn(config, 'widget') ?? {};
    const toggle = mapIn(config, 'switch');
    const modes = mapsIn(mapIn(config, 'modeSelect') ?? {}, 'options');
    return {
      kind: textFormIn(widget, 'kind') ?? 'none',
      activeStatuses: integersIn(widget, 'active'),
      onStatuses: integersIn(toggle ?? {}, 'onStatuses'),
      hasSwitch: toggle !== undefined,
      switchIcon: textFormIn(toggle ?? {}, 'icon') ?? '',
      modeLabels: new Map(modes.map((mode) => [needed(numberIn, mode, 'value'), textForm(mode.label)])),
    };
  },
};

/** Paths of the error that objects of a type report. */
export interface ErrorPaths {
  code: string;
  /** The code as the device shows it. */
  display?: string;
  text?: string;
  diagnostic?: string;
  /** Descriptions of known codes. */
  codes: ReadonlyMap<string, string>;
}

export const errorPaths: TypeView<ErrorPaths | undefined> = {
  empty: undefined,
  build: (config, { text }) => {
    const paths = mapIn(config, 'errorPaths');
    if (!paths || typeof paths.code !== 'string') return undefined;
    const codes = mapIn(paths, 'codes') ?? {};
    return {
      code: paths.code,
      display: textFormIn(paths, 'display'),
      text: textFormIn(paths, 'text'),
      diagnostic: textFormIn(paths, 'diagnostic'),
      codes: new Map(Object.keys(codes).map((code) => [code, text(textForm(codes[code]))])),
    };
  },
};

/** A value that is true while the object has a fault. */
export interface ErrorFlag {
  path: string;
  caption: string;
}

export const errorFlags: TypeView<readonly ErrorFlag[]> = {
  empty: [],
  build: (config, { text }) =>
    mapsIn(config, 'errorFlags').map((flag) => ({
      path: needed(textIn, flag, 'path'),
      caption: text(textFormIn(flag, 'caption') ?? ''),
    })),
};

/** Path of the flag for manual mode. */
export const manualModePath: TypeView<string | undefined> = {
  empty: undefined,
  build: (config) => (typeof config.manualModePath === 'string' ? config.manualModePath : undefined),
};
