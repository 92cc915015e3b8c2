import { isKind, type KindName, kindCodeOf } from '../../../core/model/kinds';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { GsmLinkRecord, SystemRecord, WifiRecord } from '../../../core/model/records/systems';
import { holderOf, type ObjectHolder } from '../../../core/objects/objectHolder';
import { useHub } from '../../../ui/appContext';
import { useParts } from '../parts/useParts';

/** The current record of a controller. */
export const systemOf = ({ record }: ObjectHolder) => new SystemRecord(record.json);

const isAny = (system: SystemRecord, ...kinds: KindName[]) => kinds.some((kind) => isKind(system, kind));

/** Whether a controller has been added to the account, but has never connected to the cloud. */
export const hasNeverConnected = (system: SystemRecord) => kindCodeOf(system) === 14719;
export const hasWifi = (system: SystemRecord) => !isAny(system, 'system14720', 'system14721');
/** Whether a controller is a newer one with a serial number. Only these have backups and a time zone. */
export const hasSerialNumber = (system: SystemRecord) => isAny(system, 'system14723', 'system14725', 'system14726');

const classes = { wifi: WifiRecord, gsm: GsmLinkRecord };

const linksOf = ({ json }: ObjectRecord) => new SystemRecord(json).links;

/**
 * One of a controller's links to the cloud, and its holder, which sends changes of the link's own settings. Links come
 * within the JSON of their controller.
 */
export function useLink<T extends keyof typeof classes>(system: ObjectHolder, type: T) {
  const { objects } = useHub();
  useParts(system, linksOf);
  const part = linksOf(system.record).find((link) => link instanceof classes[type]);
  const holder = part && part.id >= 0 ? holderOf(objects, part) : undefined;
  const newest = holder?.record.json ?? part?.json;
  return { holder, link: newest && (new classes[type](newest) as InstanceType<(typeof classes)[T]>) };
}
