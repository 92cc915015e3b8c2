/*
 * Builds a JSON object that resembles a real device of a given type, using what the catalog knows
 * about the type: its statuses, widget, metrics, modes and settings. SampleMaker reads most
 * catalog views once in its constructor, and make() then works in layers, from a bare object
 * through data for the widget's kind to the readings and indicators. The later layers mostly go
 * through fill, which keeps a value that is already there, so specific data win over generic
 * numbers. The exported helpers put and remove change an object in place by dotted path.
 */
import type { Json, JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { deepCopyJson, setJsonAtPath } from '../../json/write';
import { type Catalog, currentCatalog } from '../catalog';
import { type ModeControl, tileControls, type ToggleControl } from '../controls';
import { tileGraph } from '../graphs';
import { type Metric, tileMetrics } from '../readings';
import { settingsSections } from '../settings';
import { type StatusEntry, statusInfo, type StatusInfo, statusTable } from '../statuses';
import { indicatorNames, typeName } from '../typeFacts';
import type { ObjectWidget, WidgetKind } from '../widgets';

/** Makes a realistic object of any type, for galleries and the stand-in cloud. */
export function sampleObject(type: number, catalog: Catalog = currentCatalog()): JsonMap {
  return new SampleMaker(type, catalog).make();
}

type Indicator = 'battery' | 'lora' | 'wifi' | 'gsm';
/**
 * Typed as plain strings so that includes accepts any name from the catalog. The type guard in the
 * constructor relies on this list matching the Indicator union.
 */
const indicatorKinds: readonly string[] = ['battery', 'lora', 'wifi', 'gsm'];

/**
 * For example, "battery" gives "power.batteries.1.level" and "wifi" gives
 * "network.wifi.level.bars".
 */
export const indicatorPath = (kind: Indicator) =>
  kind === 'battery' ? 'power.batteries.1.level' : `network.${kind}.level.bars`;

/**
 * Status codes in order of preference: usualStatus takes the first one that the type offers. A
 * kind without a list here uses anyStatuses.
 */
const preferredStatuses: Partial<Record<WidgetKind, readonly number[]>> = {
  analog: [7, 3],
  discrete: [7, 10, 59, 3, 31],
  pressure: [7, 3],
  relay: [5, 3, 11, 7, 31],
  energy: [3, 7],
  system: [3],
  boiler: [26, 27, 3],
  circuit: [49, 38, 17, 43, 35, 53, 3],
  multiCircuit: [41, 38, 3],
  mixer: [17, 58, 24],
  program: [53, 32, 38, 3],
};
const anyStatuses = [7, 3, 53];
/**
 * Codes that usualStatus passes over when no preferred code fits and no status has a reading. One
 * of them is still used if the type has nothing else.
 */
const badStatuses = [0, 1, 4, 8, 15, 16, 22, 25];

/**
 * Setpoints by preset name. The names become part of the path "settings.<preset>.setpoint" in
 * fillCircuit, so they must match the paths in the catalog.
 */
const presetSetpoints: Readonly<Record<string, number>> = { economy: 18, standard: 21, comfort: 23 };

/** The modules of a Buderus installation, with just the values that its tile uses. */
const buderusModules: JsonMap[] = [
  { id: 801, type: 0x1028001, name: 'Адаптер', state: { status: 7 }, dashboard: { outside: { raw: -4 } } },
  { id: 802, type: 0x1028003, name: 'Горячая вода', state: { status: 7 }, dashboard: { dhw: { actual: 51 } } },
  {
    id: 803,
    type: 0x1028004,
    name: 'Каскад',
    state: { status: 7 },
    dashboard: {
      supply: { actual: 58 },
      boilers: {
        active: 1,
        available: 2,
        items: { 1: { power: 62, flags: {} }, 2: { power: 0, flags: { blocked: true } } },
      },
    },
  },
];

/**
 * Members that make() lays over the bare object, by widget kind. These constants are shared by all
 * samples, so they must be copied before they go into an object that callers may change.
 */
const kindData: Partial<Record<WidgetKind, JsonMap>> = {
  system: {
    network: {
      wifi: { state: 0, level: { bars: 3 } },
      gsm: { state: 0, level: { bars: 4 }, name: 'Оператор', last_message: 'Баланс 150 рублей' },
    },
  },
  boiler: {
    settings: {
      global: { dhw: true, coolant: true },
      dhw: { setpoint: 55, min: 30, max: 80 },
      coolant: { mode: 0, setpoint: 60, min: 30, max: 80 },
      air: { setpoint: 21 },
    },
    dashboard: {
      heating: { temperature: 66.5, pressure: 1.8, is_active: true },
      burner: { is_active: true, modulation: 68 },
      dhw: { is_active: false, temperature: 48, consumption: 7.2 },
      errors: { code: { display_code: null, error: null, text: null, diagnostic: null } },
    },
  },
  mixer: {
    dashboard: { coolant: { value: 41.3 }, voltage: { output: 62 } },
    settings: { coolant: { setpoint: 45 } },
  },
  multiCircuit: {
    dashboard: {
      mode: { global: 2, current: 2 },
      children: [701, 702, 703, 704],
      statistic: { active: 3 },
      cascade: { actual: 52.3, setpoint: { value: 55 } },
      sensors: { hydraulic_separator: 50.1 },
    },
  },
  buderus: {
    dashboard: {
      children: buderusModules,
      connection: { status: 1 },
      outside: { raw: -4 },
      supply: { actual: 58, setpoint: 60 },
      return: { actual: 46, setpoint: 45 },
      room: { actual: 20.5, setpoint: 21 },
      dhw: { actual: 51, setpoint: 55 },
      burner: { state: 1, modulation: { actual: 62, setpoint: 65 } },
      mode: { auto: true, day: true },
      boilers: { active: 1, available: 2, items: { 1: { supply: 58, power: 62, flags: { modulating: true } } } },
      stages: { allowed: 2, available: 2 },
    },
  },
  energy: {
    dashboard: {
      phases: {
        a: { power: 1.2, voltage: 229.5, current: 5.2 },
        b: { power: 0.85, voltage: 231, current: 3.7 },
        c: { power: 1.55, voltage: 228.4, current: 6.8 },
      },
      total_power: 3.6,
      month_expense: 186.4,
    },
    settings: { notifications: { monthly: { enabled: true, max: 300 } } },
  },
};

export class SampleMaker {
  readonly widget?: ObjectWidget;
  readonly statuses: ReadonlyMap<number, StatusEntry>;
  readonly info: StatusInfo;
  readonly modes?: ModeControl;
  readonly indicators: readonly Indicator[];
  private readonly toggle?: ToggleControl;

  constructor(
    readonly type: number,
    private readonly catalog: Catalog,
  ) {
    const controls = catalog.view(type, tileControls);
    this.widget = catalog.widgetOf(type);
    this.statuses = catalog.view(type, statusTable);
    this.info = catalog.view(type, statusInfo);
    this.modes = controls.find((control) => control.kind === 'modes');
    this.toggle = controls.find((control) => control.kind === 'toggle');
    const kinds = catalog.view(type, indicatorNames);
    // Names outside the four known kinds are dropped, because indicatorPath would otherwise build
    // a network path for them.
    this.indicators = kinds.filter((kind): kind is Indicator => indicatorKinds.includes(kind));
  }

  /** A state that the type is usually in. */
  get usualStatus(): number | undefined {
    // The first "on" status of the switch wins if the type has it. Otherwise the choice is limited
    // to statuses with a reading, if there are any. Example: a circuit with statuses 0 and 7,
    // where only 7 has a reading, leaves 7 as the sole candidate; the list for circuits lacks 7,
    // so the result comes from withReading[0], which is 7.
    const statuses = [...this.statuses.values()];
    const [on] = this.toggle?.onStatuses ?? [];
    if (on !== undefined && this.statuses.has(on)) return on;
    const withReading = statuses.filter((status) => status.hasReading);
    const candidates = withReading.length ? withReading : statuses;
    const preferred = (this.widget && preferredStatuses[this.widget.kind]) ?? anyStatuses;
    const preferredStatus = preferred.find((code) => candidates.some((status) => status.code === code));
    const goodStatus = withReading[0] ?? statuses.find(({ code }) => !badStatuses.includes(code));
    return preferredStatus ?? (goodStatus ?? statuses[0])?.code;
  }

  /**
   * Differs from usualStatus only where the switch's "on" status was chosen and has no reading.
   * Undefined if no status of the type has one.
   */
  get readingStatus(): number | undefined {
    const usual = this.usualStatus;
    if (usual !== undefined && this.statuses.get(usual)?.hasReading) return usual;
    return [...this.statuses.values()].find((status) => status.hasReading)?.code;
  }

  get isPercentage(): boolean {
    return this.widget?.hasRing === true || this.info.unitKind === 'percent';
  }

  /**
   * The kind "energy" is tested first, so its reading stays 1234.5 even if the unit is a
   * percentage. The 76 fits the scale of 0 to 100 that scaleTop gives for percentages.
   */
  get reading(): number {
    return this.widget?.kind === 'energy' ? 1234.5 : this.isPercentage ? 76 : 22.4;
  }

  /** The top of the scale that tiles draw. */
  get scaleTop(): number {
    if (this.isPercentage) return 100;
    // Takes the first axis with a positive maximum. Axes whose maximum is absent, zero or negative
    // are skipped, and 150 serves when none is left or the type has no graph.
    const axes = [...(this.catalog.view(this.type, tileGraph)?.axes.values() ?? [])];
    return axes.find((axis) => (axis.max ?? 0) > 0)?.max ?? 150;
  }

  /**
   * Prefers the option with value 2, then the first option. Undefined if the type has no modes or
   * no options.
   */
  private get usualMode(): number | undefined {
    const options = this.modes?.options ?? [];
    return (options.find((option) => option.value === 2) ?? options[0])?.value;
  }

  /**
   * Replaces the whole state, so no value lingers from an earlier status. A code that the type
   * doesn't know gets no value either.
   */
  setStatus(object: JsonMap, status: number): void {
    object.state = this.statuses.get(status)?.hasReading ? { status, value: this.reading } : { status };
  }

  make(): JsonMap {
    const { type, catalog, widget } = this;
    const object: JsonMap = {
      id: type,
      type,
      name: catalog.view(type, typeName) || 'Объект',
      customization: null,
      hidden: false,
      favorite: false,
      access: { permission: 3, sharing: 0 },
      blocked: false,
      links: {},
      used_in_program: false,
      network: null,
      dashboard: null,
      connection: { port: 1, address: 1, channel: 1 },
      versions: { main: { software: 'QelvoControl 4.0' } },
    };
    const status = this.usualStatus;
    if (status !== undefined) this.setStatus(object, status);
    // Object.assign replaces whole top-level members, such as the null network and dashboard
    // above, and doesn't merge them. It therefore has to run before the steps that add single
    // values.
    if (widget) Object.assign(object, deepCopyJson(kindData[widget.kind] ?? {}));
    if (widget?.kind === 'circuit') this.fillCircuit(object);
    if (catalog.types.has(type)) this.fillReadings(object);
    for (const kind of this.indicators) {
      // Batteries have no such state. As fill keeps existing values, the kind "system" retains its
      // 4 bars for gsm instead of getting 3 on the next line.
      if (kind !== 'battery') fill(object, `network.${kind}.state`, 0);
      fill(object, indicatorPath(kind), kind === 'battery' ? 4 : 3);
    }
    return object;
  }

  private fillCircuit(object: JsonMap): void {
    // JSON has no undefined, so a circuit without modes gets null.
    const mode = this.usualMode ?? null;
    object.dashboard = {
      actual: 22.4,
      setpoint: { value: 21, temporary: { delta: 0, value: 21 } },
      mode: { global: mode, current: mode },
      heating: true,
      coolant: { circulation: true },
    };
    const entries = this.catalog.view(this.type, settingsSections).flatMap(({ groups }) => groups.flat());
    // Keeps the paths of number controls only; returning an empty list from flatMap drops the
    // other entries.
    const paths = entries.flatMap(({ control }) => (control.kind === 'number' ? control.path : []));
    for (const [preset, temperature] of Object.entries(presetSetpoints)) {
      // A preset is written only if the type has a setting for it, in the shape that the setting's
      // path implies. With "settings.standard.setpoint.value" in the catalog, the object gets {
      // value: 21, type: 0 } at "settings.standard.setpoint"; with the path lacking ".value", it
      // gets the bare 21.
      const path = `settings.${preset}.setpoint`;
      if (paths.includes(path)) put(object, path, temperature);
      else if (paths.includes(`${path}.value`)) put(object, path, { value: temperature, type: 0 });
    }
    if (isMixingCircuit(this.type)) put(object, 'dashboard.sensors.coolant_mixer', 41.5);
  }

  private fillReadings(object: JsonMap): void {
    // Gives each number metric a distinct value: 10, 11.5, 13 and so on. The count also advances
    // when fill then keeps an existing value, so a metric's number depends on its position in the
    // list.
    let count = 0;
    for (const metric of this.catalog.view(this.type, tileMetrics))
      for (const [path, value] of this.valuesOf(metric, () => 10 + 1.5 * count++)) fill(object, path, value);
    const mode = this.usualMode;
    if (this.modes && mode !== undefined) fill(object, this.modes.path, mode);
  }

  private valuesOf(metric: Metric, nextNumber: () => number): [string, Json][] {
    const [path = '', maxPath = ''] = metric.paths;
    switch (metric.kind) {
      case 'value':
        return [[path, nextNumber()]];
      case 'text':
        return [[path, 'Текст']];
      case 'range':
        return [
          [path, 35],
          [maxPath, 80],
        ];
      case 'icons':
        return metric.paths.map((icon) => [icon, false]);
      case 'labels': {
        // The first label's key is a value that the tile can surely name. Without labels the usual
        // mode stands in, and without that the metric gets no value.
        const [label] = metric.labels.keys();
        const value = label === undefined ? this.usualMode : valueOf(label);
        return value === undefined ? [] : [[path, value]];
      }
    }
  }
}

function valueOf(text: string): Json {
  if (text === 'true' || text === 'false') return text === 'true';
  // The trim check keeps blank text as text, since Number would turn it into 0. So "2" becomes 2,
  // while "auto" stays a string.
  return text.trim() && Number.isFinite(Number(text)) ? Number(text) : text;
}

/**
 * Drops the lowest three hex digits, which leaves the family: 0x2009001 becomes 0x2009.
 */
export const isMixingCircuit = (type: number) => type >>> 12 === 0x2009;

/**
 * Overwrites what is at the path. The value is copied, so that later changes to the object don't
 * reach the caller's data.
 */
export const put = (object: JsonMap, path: string, value: Json) =>
  setJsonAtPath(object, path.split('.'), deepCopyJson(value));

export function remove(object: JsonMap, path: string): void {
  const keys = path.split('.');
  const last = keys.pop()!;
  // A path of one key deletes from the object itself. If the parent map doesn't exist, there is
  // nothing to delete and the object stays as it is.
  const parent = keys.length ? readJsonPath(keys, object, 'map') : object;
  if (parent) delete parent[last];
}

/** Sets a value unless there is one already. */
function fill(object: JsonMap, path: string, value: Json): void {
  const keys = path.split('.');
  let current: Json | undefined = object;
  // A missing or null step ends the walk, and the value is then set. A scalar or list in the
  // middle of the path makes the function give up, so existing data aren't replaced by a map. At
  // the end of the path only null counts as absent: 0 and false are kept.
  for (const key of keys) {
    if (current == null) break;
    if (typeof current !== 'object' || Array.isArray(current)) return;
    current = current[key];
  }
  if (path && current == null) put(object, path, value);
}
