import type { JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { updating } from '../../src/core/model/systemStatus';
import { nameFor } from '../catalog';
import { commandCodes, resultCodes, states } from '../codes';
import { addFile, filesOf } from '../deviceFiles';
import type { Command, Furniture } from '../furniture';
import type { Home } from '../home';
import { house } from '../sampleIds';
import { isSystem, statusOf } from '../selection';

const garage = 230;
const day = 24 * 3600;
const backupSize = 48_000;

export const offeredUpdate: JsonMap = {
  version: '4.1.0',
  description: 'Radio sensors come back by themselves after a power cut. Quieter relays at night.',
};

/** The devices on the terminals of the house's controller. */
const terminals: [id: number, port: number, address: number][] = [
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
  for (const [id, port, address] of terminals) home.set(id, 'connection', { port, address, channel: 1 });
  home.set(house, 'versions', { main: { software: '4.1.0', actual: true } });
  home.set(garage, 'versions', { main: { software: '4.0.12', update: offeredUpdate } });
  home.set(garage, 'settings.location', { latitude: 55.7539, longitude: 37.6231 });
  addFile(home, 'backups', house, 'House.bin', makeBackup(house), 40 * day);
  addFile(home, 'backups', house, 'House.bin', makeBackup(house), 3 * day);
}

const makeBackup = (id: number) =>
  Uint8Array.from({ length: backupSize }, (_, at) => (at < 4 ? 'QLVB'.charCodeAt(at) : (at * id) % 251));

const notFound = { code: resultCodes.notFound };
const alreadyDone = { code: resultCodes.alreadyDone };
const nothingChanged = { code: resultCodes.nothingChanged };
/** The stages of backups, as processes report them. */
const stages = { packing: 7, sending: 8, restoring: 15 };
const stepCount = 8;
const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** The controller packs its settings, then sends them to the cloud. */
const createBackup: Command = async (home, system) => {
  const id = Number(system.id);
  const process = home.startProcess(id);
  process.report(stages.packing);
  await wait(4 * home.pace);
  for (let step = 0; step <= stepCount; step++) {
    process.report(stages.sending, { size: backupSize, ready: (backupSize * step) / stepCount });
    await wait(home.pace);
  }
  addFile(home, 'backups', id, `${String(system.name)}.bin`, makeBackup(id));
  process.finish();
  return nothingChanged;
};

/** The payload's key for the size of an uploaded backup, in place of a backup's id. */
export const uploadedSize = 'uploaded';

const restoreBackup: Command = (home, system, payload) => {
  const id = Number(system.id);
  const size =
    payload[uploadedSize] ?? filesOf(home, 'backups', id).find((file) => file.id === payload.id)?.bytes.length;
  return size === undefined ? notFound : sendBackup(home, id, Number(size));
};

async function sendBackup(home: Home, id: number, size: number) {
  const process = home.startProcess(id);
  for (let step = 0; step <= stepCount; step++) {
    process.report(stages.restoring, { size, ready: Math.floor((size * step) / stepCount) });
    await wait(home.pace);
  }
  process.finish();
  return { code: resultCodes.done };
}

/** Installs the offered firmware. The command for a controller with its devices, `isWhole`, needs no offer. */
const updateFirmware =
  (isWhole: boolean): Command =>
  (home, object) => {
    if (!isSystem(object)) return undefined;
    const offeredVersion = readJsonPath(['versions', 'main', 'update', 'version'], object, 'text');
    return offeredVersion === undefined && !isWhole ? alreadyDone : installUpdate(home, object, offeredVersion);
  };

async function installUpdate(home: Home, object: JsonMap, version?: string) {
  const id = Number(object.id);
  await wait(12 * home.pace);
  if (version) home.set(id, 'versions', { main: { software: version, actual: true } });
  if (statusOf(object) === updating) home.set(id, 'state.status', states.connected);
  return { code: resultCodes.done };
}

const radioTypes = [0x100c001, 0x1003001, 0x1005002, 0x100d001];
const meterType = 0x1018002;

/** Adds a device that the controller has found. */
function addDevice(home: Home, system: JsonMap, type: number, overrides: JsonMap) {
  const id = Math.max(...home.objects.keys()) + 1;
  home.put(id, type, nameFor(type, home.language), Number(system.id), overrides);
  return { code: resultCodes.done };
}
const addRadioDevice = (home: Home, system: JsonMap, serial?: string) => {
  const count = home.objects.size;
  return addDevice(home, system, radioTypes[count % radioTypes.length]!, {
    connection: { port: 10, address: count, channel: 1 },
    serial_number: serial ?? `QR10-${String(count).padStart(4, '0')}-7K2M`,
  });
};

export const commands: Furniture['commands'] = {
  [commandCodes.createBackup]: createBackup,
  [commandCodes.addRadioDevice]: (home, system) => addRadioDevice(home, system),
  [commandCodes.addWiredDevice]: (home, system) =>
    addDevice(home, system, meterType, { connection: { port: 9, address: home.objects.size, channel: 1 } }),
  [commandCodes.addBySerialNumber]: (home, system, { serial_number: serial }) =>
    [...home.objects.values()].some((object) => object.serial_number === serial)
      ? alreadyDone
      : addRadioDevice(home, system, String(serial)),
  [commandCodes.restoreBackup]: restoreBackup,
  [commandCodes.updateFirmware]: updateFirmware(false),
  [commandCodes.updateWithDevices]: updateFirmware(true),
};

const hasOnly = (payload: JsonMap, ...names: string[]) =>
  Object.keys(payload).length === names.length && names.every((name) => Object.hasOwn(payload, name));

export const payloads: Furniture['payloads'] = {
  [commandCodes.createBackup]: (payload) => hasOnly(payload),
  [commandCodes.addRadioDevice]: (payload) => hasOnly(payload),
  [commandCodes.addWiredDevice]: (payload) =>
    hasOnly(payload, 'type', 'address', 'baudrate') && Object.values(payload).every(Number.isInteger),
  [commandCodes.addBySerialNumber]: (payload) =>
    hasOnly(payload, 'serial_number') && /^([\dA-Z]{4}-){2}[\dA-Z]{4}$/.test(String(payload.serial_number)),
  [commandCodes.restoreBackup]: (payload) => hasOnly(payload, 'id') && Number.isInteger(payload.id),
};
