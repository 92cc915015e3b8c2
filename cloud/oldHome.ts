import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { deepCopyJson, setJsonAtPath } from '../src/core/json/write';

/** What the old cabinet files an object under: a controller, a device, what a controller has built in, a programme. */
export const groups = { system: 0, device: 1, builtIn: 4, module: 5, programme: 10 } as const;

interface Entry {
  group: number;
  json: JsonMap;
}

/** For so long the copies that it hands out still hold what a controller had before a command. */
const reportTime = 3000;

/** The old cabinet's objects. They report nothing by themselves: whoever wants to know asks again. */
export class OldHome {
  readonly objects = new Map<number, Entry>();

  constructor() {
    const system = 3012;
    const names = { 3012: 'Cottage', 3013: 'Workshop' };
    for (const [id, name] of Object.entries(names))
      this.add(groups.system, Number(id), 14727, name, Number(id), {
        info: { ident: `0000${id}5VR0`, info_vermain: '4.1', info_time: 1_700_000_000 },
        config: { cfg_lk: 4, cfg_ext: 0, timezone: 3 },
        system_connection_status: id === '3012' ? 1 : 0,
        system_connection: [
          { type: 'wifi', use_inet: 'connect', level: 3 },
          { type: 'gsm', use_inet: 'disconnect', level: 4 },
        ],
      });
    const measured = (value: number, code = 1) => ({ state: { val: code }, value: { val: value } });
    this.add(groups.device, 3101, 385, 'Hall', system, { state: measured(21.5) });
    this.add(groups.device, 3102, 7041, 'Pump', system, { state: { state: { val: 1 } } });
    this.add(groups.device, 3103, 3, 'Boiler', system, {
      state: measured(62),
      config: { log: 0, flags: { enabled: 1 } },
    });
    // A thermostat with two channels comes as two entries
    for (const channel of [2, 1])
      this.add(groups.device, 3103 + channel, 1892, channel === 1 ? 'Bath, air' : 'Bath, floor', system, {
        info: { addr: 12, channel_index: channel },
        state: measured(channel === 1 ? 23 : 27),
      });
    this.add(groups.builtIn, 3106, 321, 'Battery', system, { state: measured(96) });
    this.add(groups.module, 3107, 32704, 'GSM', system, { info: { operator: 'Home Mobile' } });
    this.add(groups.programme, 3201, 32770, 'Heating', system, {
      config: { mode: 1, setpoint: 21, flags: { enabled: 1 } },
    });
  }

  private add(group: number, id: number, kind: number, name: string, system: number, more: JsonMap) {
    const config = { name, flags: { enabled: 1, journal: 0 }, ...(isJsonMap(more.config) ? more.config : {}) };
    const controller = {
      id_system: system,
      system_ident: '000030125VR0',
      system_info_dev: 64,
      system_vermain: '2.6.12',
    };
    const common = { id, cloud_type: kind, name, local_id: id % 1000, ...controller };
    this.objects.set(id, { group, json: { ...common, security: 'rwx', is_hidden: false, ...more, config } });
  }

  get(id: Json | undefined): JsonMap | undefined {
    const found = this.objects.get(Number(id));
    return found && (deepCopyJson(found.json) as JsonMap);
  }

  /** The controller takes the values; the next copies show them a little later. */
  change(id: number, values: JsonMap) {
    const config = this.objects.get(id)?.json.config;
    if (!isJsonMap(config)) return;
    setTimeout(() => setValues(config, values), reportTime);
  }
}

function setValues(config: JsonMap, values: JsonMap) {
  for (const [key, value] of Object.entries(values)) {
    const path = pathOf(config, key) ?? [key];
    const section = readJsonPath(path, config, 'map');
    if (section && isJsonMap(value)) setValues(section, value);
    else setJsonAtPath(config, path, value);
  }
}

/** Commands name a value by its last key only. */
function pathOf(map: JsonMap, key: string): string[] | undefined {
  if (Object.hasOwn(map, key)) return [key];
  for (const [name, value] of Object.entries(map)) {
    const below = isJsonMap(value) && pathOf(value, key);
    if (below) return [name, ...below];
  }
  return undefined;
}
