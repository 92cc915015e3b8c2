import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { logLine } from '../log/logLine';
import type { TypeView } from './catalog';
import { type Condition, parseConditions } from './conditions';
import {
  CatalogSchemaError,
  integerIn,
  integersIn,
  mapIn,
  mapsIn,
  needed,
  numberIn,
  textForm,
  textIn,
  textsIn,
  textFormIn,
} from './members';

/** Looks up a catalog text. */
export type TextOf = (key: string) => string;

/** The confirmations of choices, and the actions of buttons, that the app supports. */
export const confirmations: readonly string[] = ['link-priority'];
export const buttonActions: readonly string[] = ['connect-wifi'];

/** The path of a control's value and the command that writes it. */
interface Written {
  id: string;
  path: string;
  /** The key of the value in the command's parameters. */
  payloadKey: string;
  command: number;
}

interface Scale {
  unit: string;
  min: number;
  max: number;
  step: number;
  precision: number;
}

export interface TextControl extends Written {
  kind: 'text' | 'password';
  minLength?: number;
  maxLength?: number;
  /** Matches a single allowed character. */
  allowed?: RegExp;
  isBalance: boolean;
}

export interface ToggleControl extends Written {
  kind: 'toggle';
  fallback?: Json;
  /** States that mean "on"; the first is shown at once. If empty, the value is a boolean. */
  onStatuses: readonly number[];
  lockedStatuses: readonly number[];
  /** Path of a reference to an object, which switching on clears. */
  replacesObject?: string;
}

export interface NumberControl extends Written, Scale {
  kind: 'number';
  fallback?: Json;
}

export interface TimeControl extends Written {
  kind: 'time' | 'clock' | 'datetime';
}

export interface RangeHandle {
  path: string;
  caption: string;
}

export interface RangeControl extends Scale {
  kind: 'range';
  id: string;
  command: number;
  lower?: RangeHandle;
  upper?: RangeHandle;
  /** Paths of the object's own minimum and maximum. */
  scalePaths?: readonly [string, string];
}

export interface SelectOption {
  value: string;
  label: string;
  conditions: readonly Condition[];
}

export interface SelectControl extends Written {
  kind: 'select';
  fallback?: Json;
  options: readonly SelectOption[];
  /** Alternative options, by the value at another path. */
  optionsBy?: { path: string; options: ReadonlyMap<string, readonly SelectOption[]> };
  /** A second value that is written along with the choice. */
  writeWith?: { path: string; values: ReadonlyMap<string, Json> };
  /** Name of the confirmation that is shown before the choice is written. */
  confirm?: string;
  curve?: { offsetPath?: string; isInline: boolean };
}

export interface ModeOption {
  value: number;
  label: string;
  conditions: readonly Condition[];
}

export interface ModeControl extends Written {
  kind: 'modes';
  options: readonly ModeOption[];
}

export interface ObjectControl extends Written {
  kind: 'object' | 'objects';
  group: string;
  onlyUnblocked: boolean;
  /** Allowed type codes. If empty, all types are allowed. */
  types: readonly number[];
  /** The maximum number of chosen objects. */
  limit: number;
  presetField?: string;
}

export interface ScheduleOption extends SelectOption {
  color: string;
}

export interface ScheduleControl extends Written {
  kind: 'schedule';
  slot: 'hour' | 'half-hour';
  options: readonly ScheduleOption[];
}

export interface ContactsControl extends Written {
  kind: 'contacts';
  channels: readonly string[];
}

export interface CurveControl extends Written {
  kind: 'otc';
  unit: string;
  outside: { min: number; max: number; isInverted: boolean };
  setpoint: { min: number; max: number };
  precision: number;
  maxPoints: number;
}

export interface ColorControl extends Written {
  kind: 'color';
  /** Path of the name that belongs to the colour. */
  namePath?: string;
}

export interface CircuitsControl extends Written {
  kind: 'circuits';
  field: string;
  toggleCaption: string;
  circuitClass: number;
  orderPath?: string;
  actualOrderPath?: string;
}

/** Describes how a value is edited: the kind of control, the value's path and the command that writes it. */
export type Control =
  | { kind: 'geolocation'; id: string; latitudePath: string; longitudePath: string; command: number }
  | { kind: 'readout'; id: string; path: string }
  | TextControl
  | ToggleControl
  | NumberControl
  | TimeControl
  | RangeControl
  | SelectControl
  | ModeControl
  | ObjectControl
  | ScheduleControl
  | ContactsControl
  | CurveControl
  | ColorControl
  | CircuitsControl
  | { kind: 'boiler-model'; id: string; command: number }
  | { kind: 'tariffs'; id: string }
  | { kind: 'action'; id: string; button: string; action: string }
  | { kind: 'unknown'; id: string; name: string };

export function parseControl(source: JsonMap, text: TextOf): Control {
  const id = textFormIn(source, 'id') ?? '';
  const kind = textFormIn(source, 'kind') ?? '';
  const path = textFormIn(source, 'path') ?? '';
  const command = integerIn(source, 'command') ?? 0;
  const unit = translated(source, 'unit', text);
  const written: Written = { id, path, payloadKey: path, command };
  const required = <T>(read: (map: JsonMap, name: string) => T | undefined, name: string): T => {
    const value = read(source, name);
    if (value === undefined) throw new CatalogSchemaError(`${kind} "${id}": нет ${name}`);
    return value;
  };
  const scale = (): Scale => ({
    unit,
    min: required(numberIn, 'min'),
    max: required(numberIn, 'max'),
    step: required(numberIn, 'step'),
    precision: integerIn(source, 'precision') ?? 0,
  });

  switch (kind) {
    case 'geolocation':
      return {
        kind,
        id,
        latitudePath: needed(textIn, source, 'latitudePath'),
        longitudePath: needed(textIn, source, 'longitudePath'),
        command,
      };
    case 'readout':
      return { kind, id, path };
    case 'text':
    case 'password':
      return {
        kind,
        ...written,
        minLength: integerIn(source, 'minLength'),
        maxLength: integerIn(source, 'maxLength'),
        allowed: allowedCharacters(textIn(source, 'allowed'), id),
        isBalance: source.balance === true,
      };
    case 'toggle':
      return {
        kind,
        ...written,
        fallback: source.fallback ?? undefined,
        onStatuses: [],
        lockedStatuses: [],
        replacesObject: textIn(source, 'replacesObject'),
      };
    case 'number':
      return { kind, ...written, ...scale(), fallback: source.fallback ?? undefined };
    case 'time':
    case 'clock':
    case 'datetime':
      return { kind, ...written };
    case 'range': {
      const handles = mapIn(source, 'handles') ?? {};
      const lower = parseHandle(mapIn(handles, 'min'), text);
      const upper = parseHandle(mapIn(handles, 'max'), text);
      if (!lower && !upper) throw new CatalogSchemaError(`${kind} "${id}": нет handles`);
      return { kind, id, command, ...scale(), lower, upper, scalePaths: parseScalePaths(source.scalePaths) };
    }
    case 'select': {
      const lines = mapIn(source, 'otcLines');
      return {
        kind,
        ...written,
        fallback: source.fallback ?? undefined,
        options: parseOptions(source, text),
        optionsBy: parseOptionsBy(source.optionsBy, text),
        writeWith: parseWriteWith(source.writeWith),
        confirm: textIn(source, 'confirm'),
        curve: lines && { offsetPath: textIn(lines, 'offsetPath'), isInline: lines.inline === true },
      };
    }
    case 'object':
    case 'objects':
      return {
        kind,
        ...written,
        group: textIn(source, 'group') ?? 'devices',
        onlyUnblocked: source.onlyUnblocked === true,
        types: integersIn(source, 'types'),
        limit: kind === 'objects' ? required(integerIn, 'limit') : 1,
        presetField: textIn(source, 'presetField'),
      };
    case 'schedule':
      return {
        kind,
        ...written,
        slot: source.slotsPerDay === 24 ? 'hour' : 'half-hour',
        options: mapsIn(source, 'options').map((option) => {
          const color = textFormIn(option, 'color') ?? '';
          return { ...parseOption(option, text), color: color.startsWith('#') ? color : '#E0E0E0' };
        }),
      };
    case 'contacts':
      return { kind, ...written, channels: [...new Set(textsIn(source, 'channels'))] };
    case 'otc': {
      const outside = required(mapIn, 'outside');
      const setpoint = required(mapIn, 'setpoint');
      return {
        kind,
        ...written,
        unit: unit || '°C',
        outside: {
          min: needed(numberIn, outside, 'min'),
          max: needed(numberIn, outside, 'max'),
          isInverted: outside.inverted !== false,
        },
        setpoint: { min: needed(numberIn, setpoint, 'min'), max: needed(numberIn, setpoint, 'max') },
        precision: integerIn(source, 'precision') ?? 1,
        maxPoints: required(integerIn, 'maxPoints'),
      };
    }
    case 'color': {
      const slot = /(?:^|\.)(-?\d+)$/.exec(path)?.[1];
      return { kind, ...written, namePath: slot && `customization.name.${Number(slot)}` };
    }
    case 'circuits':
      return {
        kind,
        ...written,
        field: required(textIn, 'field'),
        toggleCaption: translated(source, 'toggleCaption', text),
        circuitClass: required(integerIn, 'circuitClass'),
        orderPath: textIn(source, 'orderPath'),
        actualOrderPath: textIn(source, 'actualOrderPath'),
      };
    case 'boiler-model':
      return { kind, id, command: required(integerIn, 'command') };
    case 'tariffs':
      return { kind, id };
    case 'action':
      return { kind, id, button: translated(source, 'button', text), action: textFormIn(source, 'action') ?? '' };
    default:
      return { kind: 'unknown', id, name: kind };
  }
}

/** A malformed class is ignored, since it would throw at every keystroke. */
function allowedCharacters(characters: string | undefined, id: string): RegExp | undefined {
  if (!characters) return undefined;
  try {
    return new RegExp(`^[${characters}]$`);
  } catch (error) {
    logLine(`Catalog control "${id}": ${error}`);
    return undefined;
  }
}

/** Translates the text key in a member. Empty if there is none. */
export function translated(source: JsonMap, name: string, text: TextOf): string {
  const key = textFormIn(source, name);
  return key === undefined ? '' : text(key);
}

function parseHandle(source: JsonMap | undefined, text: TextOf): RangeHandle | undefined {
  return source && { path: textFormIn(source, 'path') ?? '', caption: translated(source, 'caption', text) };
}

function parseScalePaths(source: Json | undefined): readonly [string, string] | undefined {
  if (!Array.isArray(source) || source.length !== 2) return undefined;
  const [min, max] = source;
  return typeof min === 'string' && typeof max === 'string' && min && max ? [min, max] : undefined;
}

/** The controls that tiles offer: the switch of an on-off object and the choice of the working mode. */
export const tileControls: TypeView<readonly Control[]> = {
  empty: [],
  build: (config, { text }) => {
    const controls: Control[] = [];
    const toggle = mapIn(config, 'switch');
    const modes = mapIn(config, 'modeSelect');
    const written = (source: JsonMap) => ({
      payloadKey: textForm(source.payloadKey),
      command: needed(integerIn, source, 'command'),
    });
    if (toggle)
      controls.push({
        kind: 'toggle',
        id: 'status',
        path: 'state.status',
        ...written(toggle),
        onStatuses: integersIn(toggle, 'onStatuses'),
        lockedStatuses: integersIn(toggle, 'lockedStatuses'),
      });
    if (modes)
      controls.push({
        kind: 'modes',
        id: 'working-mode',
        path: textForm(modes.path),
        ...written(modes),
        options: mapsIn(modes, 'options').map((option) => ({
          ...parseOption(option, text),
          value: needed(numberIn, option, 'value'),
        })),
      });
    return controls;
  },
};

function parseOption(source: JsonMap, text: TextOf): SelectOption {
  return {
    value: textForm(source.value),
    label: translated(source, 'label', text),
    conditions: parseConditions(source),
  };
}

const parseOptions = (source: JsonMap, text: TextOf) =>
  mapsIn(source, 'options').map((option) => parseOption(option, text));

function parseOptionsBy(source: Json | undefined, text: TextOf): SelectControl['optionsBy'] {
  if (!isJsonMap(source) || typeof source.path !== 'string' || !isJsonMap(source.options)) return undefined;
  const lists = source.options;
  const options = new Map(Object.keys(lists).map((value) => [value, parseOptions({ options: lists[value]! }, text)]));
  return { path: source.path, options };
}

function parseWriteWith(source: Json | undefined): SelectControl['writeWith'] {
  if (!isJsonMap(source) || typeof source.path !== 'string' || !isJsonMap(source.values)) return undefined;
  return { path: source.path, values: new Map(Object.entries(source.values)) };
}
