import { isJsonMap, type Json } from '../../json/json';
import { readJsonPath } from '../../json/read';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { namesApart } from '../../texts/namesApart';
import { runningCatalog } from '../catalog';
import { typeTitle as titleView } from '../typeFacts';
import { objectStatus } from './status';

/** The letters on the controller's own sockets. */
const letters: Readonly<Record<number, string>> = { 1: 'Д', 2: 'Т', 9: 'W', 10: 'R', 11: 'L' };

/** What is built into a controller, by port and address. */
const builtIn: Readonly<Record<number, Readonly<Record<number, string>>>> = {
  3: { 1: 'ЗВУК', 2: 'СВЕТ' },
  4: { 1: 'ABC', 2: 'DEF', 3: 'GHI' },
  5: { 1: 'АКБ' },
  6: { 1: 'ПИТ' },
  7: { 1: 'ТОК' },
  8: { 1: 'НАПРЯЖЕНИЕ' },
  12: { 0: 'ЛК отключен', 1: 'GSM', 2: 'Wi-Fi', 3: 'GSM/Wi-Fi', 4: 'Wi-Fi/GSM' },
};
const ownPort = 12;
const portsWithoutSerial = [1, 2, 3, 4, 5, 6, 7, 8, 14, 15, 16];

export type Link = 'wifi' | 'gsm';

/** The ways by which the user lets a controller reach the cloud. */
export function enabledLinks(object: CloudObject): Link[] {
  const priority = String(object.valueAt('settings.link.priority'));
  return (['wifi', 'gsm'] as const).filter((link) => priority !== (link === 'wifi' ? '1' : '2'));
}

/** Whether a controller has told that this link is up. */
export const isLinkUp = (link: Link, state: Json | undefined) => state === 0 || (link === 'gsm' && state === 7);

const connectionOf = (object: CloudObject, key: string) => readJsonPath(['connection', key], object.ownJson, 'integer');

/** Where an object is connected, in short: "Д3.2". */
export function connectionLabel(object: CloudObject): string | undefined {
  const [port, address, channel = 0] = ['port', 'address', 'channel'].map((key) => connectionOf(object, key));
  if (port === undefined || address === undefined) return undefined;
  if (port === ownPort && isJsonMap(object.ownJson.network)) return linksInUse(object);
  if (builtIn[port]) return builtIn[port][address];
  const letter = letters[port];
  return letter && `${letter}${address}${channel >= 1 ? `.${channel}` : ''}`;
}

function linksInUse(object: CloudObject): string | undefined {
  if (objectStatus(object).name === 'noConnection') return undefined;
  const inUse = enabledLinks(object).filter((link) => object.valueAt(`network.${link}.state`) === 0);
  return inUse.map((link) => catalogText(`global.${link}`)).join(', ') || undefined;
}

/** What is wired to the controller's own sockets has none. */
export function hasSerialNumber(object: CloudObject): boolean {
  const port = connectionOf(object, 'port');
  return port === undefined || !portsWithoutSerial.includes(port);
}

/** As it stands on the device, whose channels add their numbers. */
export function serialNumber(object: CloudObject): string | undefined {
  const serial = readJsonPath(['serial_number'], object.ownJson, 'text');
  if (!serial || !hasSerialNumber(object)) return undefined;
  const ending = `-${connectionOf(object, 'channel')}`;
  return serial.endsWith(ending) ? serial.slice(0, -ending.length) : serial;
}

/** What controllers are called, by their ids: those of one name are told apart by their serial numbers. */
export function controllerNames(systems: readonly CloudObject[]): ReadonlyMap<number, string> {
  const names = namesApart(systems, ({ name }) => name, serialNumber);
  return new Map(systems.map(({ id }, at) => [id, names[at]!]));
}

/** Without the version that may stand behind it. */
export const softwareName = (text: string): string =>
  text
    .replace(/\s+v\d+(\.\d+)*\s*$/i, '')
    .replace(/\s+/g, ' ')
    .trim();

/** What runs on a controller; empty while it hasn't told. */
export function mainSoftware(object: CloudObject): string {
  const text = object.valueAt('versions.main.software');
  return typeof text === 'string' ? softwareName(text) : '';
}

/** The name of the object's type with its variant. */
export const typeTitle = (object: CloudObject): string | undefined => runningCatalog()?.view(object.type, titleView);

/** Whether a search text fits the object's name, connection or serial number. */
export function matchesSearch(object: CloudObject, text: string): boolean {
  const wanted = text.trim().toLowerCase();
  const bare = (words: string) => words.toLowerCase().replaceAll('-', '');
  return (
    [object.name, connectionLabel(object) ?? ''].some((words) => words.toLowerCase().includes(wanted)) ||
    bare(serialNumber(object) ?? '').includes(bare(wanted))
  );
}
