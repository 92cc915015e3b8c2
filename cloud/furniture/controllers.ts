import type { JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { nameFor } from '../catalog';
import { addFile, filesOf } from '../deviceFiles';
import type { Command, Furniture } from '../furniture';
import type { Home } from '../home';

const house = 412;
const garage = 230;
const day = 24 * 3600;
const backupSize = 48_000;

export const offeredUpdate: JsonMap = {
  version: '4.1.0',
  description: 'Radio sensors come back by themselves after a power cut. Quieter relays at night.',
};

/** The devices on the terminals of the house's controller. */
const places: [id: number, port: number, address: number][] = [
  [44, 1, 1],
  [45, 1, 2],
  [231, 1, 3],
  [304, 1, 4],
  [33, 2, 1],
  [27, 2, 2],
  [602, 4, 1],
  [603, 4, 2],
  [610, 9, 1],
  [615, 9, 2],
  [620, 9, 3],
];

export function ann(home: Home) {
  for (const [id, port, address] of places) home.set(id, 'connection', { port, address, channel: 1 });
  home.set(house, 'versions', { main: { software: '4.1.0', actual: true } });
  home.set(garage, 'versions', { main: { software: '4.0.12', update: offeredUpdate } });
  home.set(garage, 'settings.location', { latitude: 55.7539, longitude: 37.6231 });
  addFile(home, 'backups', house, 'House.bin', makeBackup(house), 40 * day);
  addFile(home, 'backups', house, 'House.bin', makeBackup(house), 3 * day);
}

const makeBackup = (id: number) =>
  Uint8Array.from({ length: backupSize }, (_, at) => (at < 4 ? 'QLVB'.charCodeAt(at) : (at * id) % 251));

const notFound = { code: 0x20003 };
const already = { code: 0x20005 };
const unchanged = { code: 0x40002 };
const steps = 8;
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** The controller packs its settings, then sends them to the cloud. */
const createBackup: Command = async (home, system) => {
  const id = Number(system.id);
  const process = home.work(id);
  process.tell(7);
  await pause(4 * home.pace);
  for (let step = 0; step <= steps; step++) {
    process.tell(8, { size: backupSize, ready: (backupSize * step) / steps });
    await pause(home.pace);
  }
  addFile(home, 'backups', id, `${String(system.name)}.bin`, makeBackup(id));
  process.end();
  return unchanged;
};

/** The payload's key for the size of an uploaded backup, in place of a backup's id. */
export const uploaded = 'uploaded';

const restore: Command = (home, system, payload) => {
  const id = Number(system.id);
  const size = payload[uploaded] ?? filesOf(home, 'backups', id).find((file) => file.id === payload.id)?.bytes.length;
  return size === undefined ? notFound : bringBack(home, id, Number(size));
};

async function bringBack(home: Home, id: number, size: number) {
  const process = home.work(id);
  for (let step = 0; step <= steps; step++) {
    process.tell(15, { size, ready: Math.floor((size * step) / steps) });
    await pause(home.pace);
  }
  process.end();
  return { code: 0 };
}

/** Installs the offered firmware. The command for a controller with its devices, `isWhole`, needs no offer. */
const update =
  (isWhole: boolean): Command =>
  (home, object) => {
    if (Number(object.type) >> 12 !== 0x1001) return undefined;
    const offered = readJsonPath(['versions', 'main', 'update', 'version'], object, 'text');
    return offered === undefined && !isWhole ? already : install(home, object, offered);
  };
const mustUpdate = 21;
const connected = 3;
const statusOf = (object: JsonMap) => readJsonPath(['state', 'status'], object, 'integer');

async function install(home: Home, object: JsonMap, version?: string) {
  const id = Number(object.id);
  await pause(12 * home.pace);
  if (version) home.set(id, 'versions', { main: { software: version, actual: true } });
  if (statusOf(object) === mustUpdate) home.set(id, 'state.status', connected);
  return { code: 0 };
}

const onRadio = [0x100c001, 0x1003001, 0x1005002, 0x100d001];
const meter = 0x1018002;

/** Adds a device that the controller has found. */
function appear(home: Home, system: JsonMap, type: number, more: JsonMap) {
  const id = Math.max(...home.objects.keys()) + 1;
  home.put(id, type, nameFor(type, home.language), Number(system.id), more);
  return { code: 0 };
}
const addOnRadio = (home: Home, system: JsonMap, serial?: string) => {
  const count = home.objects.size;
  return appear(home, system, onRadio[count % onRadio.length]!, {
    connection: { port: 10, address: count, channel: 1 },
    serial_number: serial ?? `QR10-${String(count).padStart(4, '0')}-7K2M`,
  });
};

export const commands: Furniture['commands'] = {
  14: createBackup,
  15: (home, system) => addOnRadio(home, system),
  17: (home, system) =>
    appear(home, system, meter, { connection: { port: 9, address: home.objects.size, channel: 1 } }),
  19: (home, system, { serial_number: serial }) =>
    [...home.objects.values()].some((object) => object.serial_number === serial)
      ? already
      : addOnRadio(home, system, String(serial)),
  33: restore,
  46: update(false),
  49: update(true),
};

const hasOnly = (payload: JsonMap, ...names: string[]) =>
  Object.keys(payload).length === names.length && names.every((name) => Object.hasOwn(payload, name));

export const payloads: Furniture['payloads'] = {
  14: (payload) => hasOnly(payload),
  15: (payload) => hasOnly(payload),
  17: (payload) => hasOnly(payload, 'type', 'address', 'baudrate') && Object.values(payload).every(Number.isInteger),
  19: (payload) =>
    hasOnly(payload, 'serial_number') && /^([\dA-Z]{4}-){2}[\dA-Z]{4}$/.test(String(payload.serial_number)),
  33: (payload) => hasOnly(payload, 'id') && Number.isInteger(payload.id),
};
