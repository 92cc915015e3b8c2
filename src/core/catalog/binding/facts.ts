import { isJsonMap, type Json } from '../../json/json';
import { readJsonPath } from '../../json/read';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { uniqueNames } from '../../texts/uniqueNames';
import { catalogIfLoaded } from '../catalog';
import { typeTitle as titleView } from '../typeFacts';
import { objectStatus } from './status';

/** The letters of connection labels, by port. */
const portLetters: Readonly<Record<number, string>> = { 1: 'Д', 2: 'Т', 9: 'W', 10: 'R', 11: 'L' };

/** Labels of a controller's built-in connections, by port and address. */
const builtInLabels: Readonly<Record<number, Readonly<Record<number, string>>>> = {
  3: { 1: 'ЗВУК', 2: 'СВЕТ' },
  4: { 1: 'ABC', 2: 'DEF', 3: 'GHI' },
  5: { 1: 'АКБ' },
  6: { 1: 'ПИТ' },
  7: { 1: 'ТОК' },
  8: { 1: 'НАПРЯЖЕНИЕ' },
  12: { 0: 'ЛК отключен', 1: 'GSM', 2: 'Wi-Fi', 3: 'GSM/Wi-Fi', 4: 'Wi-Fi/GSM' },
};
const cloudPort = 12;
const portsWithoutSerial = [1, 2, 3, 4, 5, 6, 7, 8, 14, 15, 16];

export type Link = 'wifi' | 'gsm';
const gsmOnly = '1';
const wifiOnly = '2';

/** The links over which the user lets a controller connect to the cloud. */
export function enabledLinks(object: CloudObject): Link[] {
  const priority = String(object.valueAt('settings.link.priority'));
  if (priority === gsmOnly) return ['gsm'];
  return priority === wifiOnly ? ['wifi'] : ['wifi', 'gsm'];
}

/** Whether a link is up, by the state that the controller reports. */
export const isLinkUp = (link: Link, state: Json | undefined) => state === 0 || (link === 'gsm' && state === 7);

const connectionOf = (object: CloudObject, key: string) => readJsonPath(['connection', key], object.ownJson, 'integer');

/** The short label of an object's connection, such as "Д3.2". */
export function connectionLabel(object: CloudObject): string | undefined {
  const [port, address, channel = 0] = ['port', 'address', 'channel'].map((key) => connectionOf(object, key));
  if (port === undefined || address === undefined) return undefined;
  if (port === cloudPort && isJsonMap(object.ownJson.network)) return linksInUse(object);
  if (builtInLabels[port]) return builtInLabels[port][address];
  const letter = portLetters[port];
  return letter && `${letter}${address}${channel >= 1 ? `.${channel}` : ''}`;
}

function linksInUse(object: CloudObject): string | undefined {
  if (objectStatus(object).name === 'noConnection') return undefined;
  const inUse = enabledLinks(object).filter((link) => object.valueAt(`network.${link}.state`) === 0);
  return inUse.map((link) => catalogText(`global.${link}`)).join(', ') || undefined;
}

/** Devices on the controller's own terminals have none. */
export function hasSerialNumber(object: CloudObject): boolean {
  const port = connectionOf(object, 'port');
  return port === undefined || !portsWithoutSerial.includes(port);
}

/** The number on the device's label. */
export const serialNumber = (object: CloudObject): string | undefined =>
  hasSerialNumber(object) ? storedSerial(object) || undefined : undefined;

/** The serial number in the cloud, without the channel that the cloud appends. */
function storedSerial(object: CloudObject): string {
  const serial = readJsonPath(['serial_number'], object.ownJson, 'text') ?? '';
  const ending = `-${connectionOf(object, 'channel')}`;
  return serial.endsWith(ending) ? serial.slice(0, -ending.length) : serial;
}

/** Display names of controllers, by id. Those with equal names also show their serial numbers. */
export function controllerNames(systems: readonly CloudObject[]): ReadonlyMap<number, string> {
  const names = uniqueNames(systems, ({ name }) => name, serialNumber);
  return new Map(systems.map(({ id }, at) => [id, names[at]!]));
}

/** Removes a trailing version from the name of software. */
export const softwareName = (text: string): string =>
  text
    .replace(/\s+v\d+(\.\d+)*\s*$/i, '')
    .replace(/\s+/g, ' ')
    .trim();

/** Empty until the controller has reported it. */
export function mainSoftware(object: CloudObject): string {
  const text = object.valueAt('versions.main.software');
  return typeof text === 'string' ? softwareName(text) : '';
}

/** The name of the object's type with its variant. */
export const typeTitle = (object: CloudObject): string | undefined => catalogIfLoaded()?.view(object.type, titleView);

/** The icon of the object's type, or a question mark if it has none. */
export const objectIcon = (object: CloudObject): string => catalogIfLoaded()?.iconOf(object.type) ?? 'qci-help';

/** Whether a search text matches the object's name, connection or serial number. */
export function matchesSearch(object: CloudObject, text: string): boolean {
  const searchText = text.trim().toLowerCase();
  const withoutHyphens = (words: string) => words.toLowerCase().replaceAll('-', '');
  return (
    [object.name, connectionLabel(object) ?? ''].some((words) => words.toLowerCase().includes(searchText)) ||
    withoutHyphens(storedSerial(object)).includes(withoutHyphens(searchText))
  );
}
