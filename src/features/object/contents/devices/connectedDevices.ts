import { relatedObject } from '../../../../core/catalog/binding/values';
import type { Json, JsonMap } from '../../../../core/json/json';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { referencesIn } from '../../../../core/objects/neededObjects';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { plainMembers, plainText, separator } from '../../plainText';

export interface ConnectedDevice {
  device: CloudObject;
  /** The connection, and other data that the object reports. */
  details: string;
}

const listPaths = ['dashboard.children', 'dashboard.connections'];

/** The devices that an object reports, grouped by list, or else its children. */
export function connectedDevices(object: CloudObject): ConnectedDevice[][] {
  const reported = listPaths.map((path) => object.valueAt(path));
  const lists = reported.filter((value) => typeof value === 'object' && value !== null);
  const groups = lists.length
    ? lists.map((list) => devicesIn(object, list))
    : [object.children.map((device) => ({ device, details: '' }))];
  return groups.filter((group) => group.length > 0);
}

/** The devices whose ids are in a list or a map. */
export function devicesIn(object: CloudObject, list: Json | undefined): ConnectedDevice[] {
  return referencesIn(list).flatMap(([id, details]) => {
    const device = relatedObject(object, id);
    return device && device !== object ? { device, details: detailsText(details) } : [];
  });
}

/** Whether devices or circuits of the object are still loading. It reports them at the latest with its settings. */
export function areChildrenLoading(object: CloudObject): boolean {
  if (!object.areSettingsLoaded) return true;
  const references = listPaths.flatMap((path) => referencesIn(object.valueAt(path)));
  return references.some(([id]) => id !== object.id && !relatedObject(object, id) && !object.isAbsent(id));
}

function detailsText(details: JsonMap): string {
  const { online, dbm } = details;
  return [
    typeof online === 'boolean' && catalogText(online ? 'states.connected' : 'states.noConnection'),
    typeof dbm === 'number' && dbm > noSignal && `${plainText(dbm)} ${catalogText('units.dbm')} · ${percentOf(dbm)} %`,
    plainMembers(details, ['id', 'online', 'dbm']),
  ]
    .filter(Boolean)
    .join(separator);
}

const noSignal = -157;
const percentOf = (dbm: number) => Math.round(Math.min(Math.max((dbm + 110) / 40, 0), 1) * 100);
