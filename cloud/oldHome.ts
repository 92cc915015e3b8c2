import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { readJsonPath, valueIn } from '../src/core/json/read';
import { deepCopyJson, setJsonAtPath } from '../src/core/json/write';
import { classicProgramme, isKind } from '../src/core/model/old/kinds';
import { outputCode } from '../src/core/model/old/outputCode';
import { ObjectRecord } from '../src/core/model/old/records/objectRecord';
import { refuseOld } from './answers';
import type { OldCommands } from './fixtures';
import { oldStates, oldTypes } from './oldCodes';
import { OldJournal } from './oldJournal';
import { OldPast } from './oldPast';
import { translateToRussian } from './oldWords';
import { cottage, workshop } from './sampleIds';

/** The groups of objects: controllers, devices, built-in parts of controllers, their links, and programmes. */
export const groups = { system: 0, device: 1, builtIn: 4, module: 5, programme: 10 } as const;

interface Entry {
  group: number;
  json: JsonMap;
  /** The id of the programme that a circuit belongs to. */
  parent?: number;
  /** Whether only lists filtered by local id contain the object. */
  isUnlisted?: boolean;
}

/** How long records still show the former values after a command, in milliseconds. */
const reportTime = 3000;
const tickTime = 3000;

/** A reference to another object. Copies of the record contain that object's current record in its place. */
export const linkTo = (id: number): JsonMap => ({ '->': id });

/** How far a controller's clock is ahead of UTC, in milliseconds. */
export const clockOffset = 3 * 3_600_000;

/** Members of a controller's record that the records of its objects contain, too. */
const controllerMembers = [
  'system_name',
  'system_ident',
  'system_info_dev',
  'system_vermain',
  'system_vermain_ts',
  'system_connection_status',
];

/** The filters of all lists. One with several values accepts any of them. */
const filters: Record<string, (entry: Entry) => Json | undefined> = {
  id_object: ({ json }) => json.id,
  id_system: ({ json }) => json.id_system,
  local_id: ({ json }) => json.local_id,
  local_id_object_group: ({ group }) => group,
  local_id_object_type: ({ group }) => (group === groups.device ? 2 : 0),
  object_type: ({ json }) => json.cloud_type,
  // The kind of measured value, in thousands. Only inputs can measure anything but a temperature.
  system_type: ({ json }) => 1000 * Math.floor(Number(valueIn(json, 'info.type.system_type') ?? 2000) / 1000),
  iface_type: ({ json }) => valueIn(json, 'info.iface.group'),
  iface_port: ({ json }) => valueIn(json, 'info.iface.port'),
  is_hidden: ({ json }) => json.is_hidden,
};

/** Other parameters of lists. "branch" has no effect here. */
const otherListParams = ['token', 'list_raraz', 'list_amount', 'search_text', 'sort', 'branch'];

/** The states of alarms and errors. */
const problemStates = [1, 2, 3, 4, 10, 254];

/** The sort orders of lists; smaller values come first. */
const sortKeys: Record<string, (json: JsonMap) => number> = {
  // Controllers come before all devices.
  system: ({ id, id_system }) => (id === id_system ? 0 : Number(id_system)),
  system_first: ({ id, id_system }) => (id === id_system ? 0 : 1),
  no_connection_first: (json) => Number(json.system_connection_status !== 0 && !hasState(json, oldStates.noConnection)),
  type: ({ cloud_type }) => Number(cloud_type),
  no_active: (json) => (valueIn(json, 'config.flags.active') === false ? 0 : 1),
  alarm_first: (json) => Number(!hasState(json, ...problemStates)),
};

/** Whether a device has one of these states, in the codes that all outputs but wireless sockets use. */
const hasState = (json: JsonMap, ...states: number[]) => states.includes(outputCode(new ObjectRecord(json)) ?? 0);

/** The objects of one account in the old cabinet, which doesn't push changes: clients have to poll. */
export class OldHome {
  readonly objects = new Map<number, Entry>();
  readonly projects: JsonMap[] = [];
  /** Ids of favourites in the user's order. Missing ones come last. */
  favouriteOrder: number[] = [];
  /** Functions that simulate changes, called when a client reads, at most every 3 seconds. */
  readonly simulations: (() => void)[] = [];
  readonly past = new OldPast((record) => this.objects.get(Number(record.id_system))?.json);
  readonly journal = new OldJournal(this.past);
  /** The language of the last request, for the texts of states and the names of new objects. */
  language = 'en';
  private lastTick = Date.now();
  private lastId = 0;

  constructor(private readonly commands: OldCommands = {}) {
    const controllers: [id: number, name: string][] = [
      [cottage, 'Cottage'],
      [workshop, 'Workshop'],
    ];
    for (const [id, name] of controllers)
      this.add(groups.system, id, oldTypes.controller, name, id, {
        system_ident: '000030125VR0',
        system_info_dev: 64,
        system_vermain: '2.6.12',
        system_connection_status: id === cottage ? 1 : 0,
        info: { ident: `0000${id}5VR0`, info_vermain: '4.1', info_time: 1_700_000_000 },
        config: { cfg_lk: 4, cfg_ext: 0, timezone: 3 },
        system_connection: [
          { type: 'wifi', use_inet: 'connect', level: 3 },
          { type: 'gsm', use_inet: 'disconnect', level: 4 },
        ],
      });
    const reading = (value: number, code = 1) => ({ state: { val: code }, value: { val: value } });
    this.add(groups.device, 3101, 385, 'Hall', cottage, { state: reading(21.5), lk: { favorite: 1 } });
    this.add(groups.device, 3102, 7041, 'Pump', cottage, {
      state: { state: { val: oldStates.on } },
      lk: { state_name: 'On' },
    });
    this.add(groups.device, 3103, 3, 'Boiler', cottage, {
      state: reading(62),
      config: { log: 0, flags: { enabled: 1 } },
    });
    // A thermostat with two channels has two records
    for (const channel of [2, 1])
      this.add(groups.device, 3103 + channel, 1892, channel === 1 ? 'Bath, air' : 'Bath, floor', cottage, {
        info: { addr: 12, channel_index: channel },
        state: reading(channel === 1 ? 23 : 27),
      });
    this.add(groups.builtIn, 3106, oldTypes.batterySensor, 'Battery', cottage, { state: reading(96) });
    this.add(groups.module, 3107, 32704, 'GSM', cottage, { info: { operator: 'Home Mobile' } });
    this.add(groups.programme, 3201, classicProgramme, 'Heating', cottage, {
      config: { pau_therm_value: 21 },
      lk: { favorite: 1 },
    });
  }

  private add(group: number, id: number, kind: number, name: string, system: number, members: JsonMap) {
    const config = { name, flags: { enabled: 1, journal: 0 }, ...(isJsonMap(members.config) ? members.config : {}) };
    const common = { id, cloud_type: kind, name, local_id: id === system ? 0 : id % 1000, id_system: system };
    this.objects.set(id, { group, json: { ...common, security: 'rwx', is_hidden: false, ...members, config } });
  }

  /**
   * Adds an object to the home.
   * @param parentId its controller, or the programme of a circuit; for a controller, its own id
   * @param overrides values that differ from the usual, by dotted path
   */
  put(id: number, type: number, name: string, parentId: number, overrides: JsonMap = {}) {
    if (this.objects.has(id)) throw new Error(`The home has an object ${id} already`);
    const parent = this.objects.get(parentId);
    const systemId = Number(parent?.json.id_system ?? parentId);
    this.add(groupOf(type), id, type, name, systemId, id === parentId ? {} : { local_id: id });
    if (parent?.group === groups.programme) this.objects.get(id)!.parent = parentId;
    this.setAll(id, overrides);
  }

  /** A new id, never a used one: simulations still refer to removed objects by id. */
  newId(): number {
    this.lastId = Math.max(this.lastId, ...this.objects.keys()) + 1;
    return this.lastId;
  }

  /** Hides an object from lists, except those filtered by its local id. */
  unlist(id: number) {
    const entry = this.objects.get(id);
    if (entry) entry.isUnlisted = true;
  }

  set(id: number, path: string, value: Json) {
    const entry = this.objects.get(id);
    if (entry) setJsonAtPath(entry.json, path.split('.'), value);
  }

  /** @param values by dotted path */
  setAll(id: number, values: JsonMap) {
    for (const [path, value] of Object.entries(values)) this.set(id, path, value);
  }

  /** Removes all objects and projects. The home still works for objects that are added later. */
  clear() {
    this.objects.clear();
    this.projects.length = 0;
    this.favouriteOrder = [];
  }

  /** Removes an object with its circuits, or a controller with its objects. */
  remove(id: number) {
    const removed = this.objects.get(id);
    this.objects.delete(id);
    for (const [otherId, { json, parent }] of this.objects)
      if (parent === id || (removed?.group === groups.system && json.id_system === id)) this.objects.delete(otherId);
  }

  /** An object's record as clients get it, with those of its circuits. */
  get(id: Json | undefined): JsonMap | undefined {
    const entry = this.objects.get(Number(id));
    if (!entry) return undefined;
    this.tick();
    this.past.record(entry.json);
    const copy = this.copyOf(entry);
    const circuits = [...this.objects.values()].filter(({ parent }) => parent === copy.id);
    if (circuits.length)
      setJsonAtPath(
        copy,
        ['lk', 'childs_list'],
        circuits.map(({ json }) => this.get(json.id)!),
      );
    return copy;
  }

  /** Copies a record and resolves its references, one level deep. */
  private copyOf(entry: Entry, isLinked = false): JsonMap {
    const copy = deepCopyJson(entry.json);
    // The controller's clock, written as if it were UTC
    copy.system_time = Date.now() + clockOffset;
    const controller = this.objects.get(Number(copy.id_system))?.json;
    for (const name of controllerMembers) if (controller?.[name] !== undefined) copy[name] ??= controller[name];
    if (this.language === 'ru') translateToRussian(copy);
    const resolve = (value: Json): Json => {
      if (Array.isArray(value)) return value.map(resolve).filter((item) => item !== null);
      if (!isJsonMap(value)) return value;
      if ('->' in value) {
        const linked = this.objects.get(Number(value['->']));
        return linked && !isLinked ? this.copyOf(linked, true) : null;
      }
      for (const [key, member] of Object.entries(value)) value[key] = resolve(member);
      return value;
    };
    return resolve(copy) as JsonMap;
  }

  /**
   * Answers a request for a list.
   * @param accepts whether an object can be in it at all
   * @param positionOf its position, unless the request names a sort order
   */
  list(
    params: JsonMap,
    accepts: (record: JsonMap, group: number) => boolean = () => true,
    positionOf?: (record: JsonMap) => number,
  ) {
    const matches = matcherFor(params);
    const entries = [...this.objects.values()].filter((entry) => accepts(entry.json, entry.group) && matches(entry));
    const list = entries.map(({ json }) => this.get(json.id)!);
    if (positionOf) list.sort((one, other) => positionOf(one) - positionOf(other));
    // The first sort order has priority, so it is applied last.
    for (const name of [params.sort ?? []].flat().toReversed()) {
      const keyOf = sortKeys[String(name)];
      if (!keyOf) throw refuseOld('malformed', { name });
      list.sort((one, other) => keyOf(one) - keyOf(other));
    }
    const from = Number(params.list_raraz ?? 0);
    return { list: list.slice(from, from + Number(params.list_amount ?? list.length)) };
  }

  /** Runs a command. Records show its effect after `reportTime`. */
  runCommand(command: string, id: number, params: JsonMap) {
    const effects = this.commands[command];
    const entry = this.objects.get(id)!;
    if (!isControllable(entry.json)) throw refuseOld('viewOnly');
    const changes = Object.entries(params).flatMap(([name, value]) => {
      if (!effects) return [[pathOf(entry.json, name), value] as const];
      const effect = effects[name];
      if (!effect) throw refuseOld('malformed', { name });
      return Object.entries(effect(value, { home: this, object: entry.json, params }) ?? {});
    });
    setTimeout(() => {
      for (const [path, value] of changes) setValue(entry.json, path, value);
      const name = readJsonPath(['config', 'name'], entry.json, 'text');
      if (name === undefined) return;
      entry.json.name = name;
      if (entry.group === groups.system) entry.json.system_name = name;
    }, reportTime);
  }

  /** Sets a value of an object after `reportTime`, or removes it if the value is undefined. */
  alter(id: number, path: string, value: Json | undefined) {
    const entry = this.objects.get(id)!;
    if (!isControllable(entry.json)) throw refuseOld('viewOnly');
    const keys = path.split('.');
    setTimeout(() => {
      if (value !== undefined) setJsonAtPath(entry.json, keys, value);
      else delete (valueIn(entry.json, keys.slice(0, -1).join('.')) as JsonMap | undefined)?.[keys.at(-1)!];
    }, reportTime);
  }

  /** Runs the simulations. No client is told of changes, so it is enough to do this on reads. */
  private tick() {
    if (Date.now() - this.lastTick < tickTime) return;
    this.lastTick = Date.now();
    for (const simulate of this.simulations) simulate();
  }
}

/** Returns whether a list with these parameters contains an object. Refuses unknown parameters. */
function matcherFor(params: JsonMap): (entry: Entry) => boolean {
  const isKnown = (name: string) => otherListParams.includes(name) || Object.hasOwn(filters, name);
  const unknownName = Object.keys(params).find((name) => !isKnown(name));
  if (unknownName !== undefined) throw refuseOld('malformed', { name: unknownName });

  const search = String(params.search_text ?? '').toLowerCase();
  const activeFilters = Object.entries(filters).flatMap(([name, read]) => {
    if (params[name] === undefined) return [];
    return { read, accepted: [params[name]].flat().map(String) };
  });
  return (entry) =>
    (!entry.isUnlisted || params.local_id !== undefined) &&
    String(entry.json.name).toLowerCase().includes(search) &&
    activeFilters.every(({ read, accepted }) => accepted.includes(String(read(entry))));
}

function groupOf(type: number): number {
  const object = { json: { cloud_type: type } };
  if (isKind(object, 'system')) return groups.system;
  if (isKind(object, 'programme')) return groups.programme;
  return isKind(object, 'link') ? groups.module : groups.device;
}

/** Whether the user may control an object, by its rights such as "rwx" or "111". */
const isControllable = ({ security }: JsonMap) => /x|^111$/.test(String(security));

/** Sets a value. A map is merged into an existing one. */
function setValue(json: JsonMap, path: string, value: Json) {
  if (isJsonMap(value) && isJsonMap(valueIn(json, path)))
    for (const [key, member] of Object.entries(value)) setValue(json, `${path}.${key}`, member);
  else setJsonAtPath(json, path.split('.'), value);
}

/** The path of a setting, of which commands name only the last key. */
function pathOf({ config }: JsonMap, key: string): string {
  const findKey = (map: Json | undefined, path: string): string | undefined => {
    if (!isJsonMap(map)) return undefined;
    if (Object.hasOwn(map, key)) return `${path}.${key}`;
    for (const [name, value] of Object.entries(map)) {
      const found = findKey(value, `${path}.${name}`);
      if (found) return found;
    }
    return undefined;
  };
  return findKey(config, 'config') ?? `config.${key}`;
}
