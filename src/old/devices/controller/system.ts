import { isKind, type KindName, kindCodeOf } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { GsmLinkRecord, SystemRecord, WifiRecord } from '../../../core/model/old/records/systems';
import { holderOf, type ObjectHolder } from '../../../core/objects/old/objectHolder';
import { useHub } from '../../../ui/appContext';
import { useParts } from '../parts/useParts';

/** The current record of a controller. */
export const systemOf = ({ record }: ObjectHolder) => new SystemRecord(record.json);

const isAny = (system: SystemRecord, ...kinds: KindName[]) => kinds.some((kind) => isKind(system, kind));

/** The type code of a controller whose model the cloud doesn't know yet. */
const unknownModel = 14719;

/** Whether a controller has been added to the account, but has never connected to the cloud. */
export const hasNeverConnected = (system: SystemRecord) => kindCodeOf(system) === unknownModel;
export const hasWifi = (system: SystemRecord) => !isAny(system, 'system14720', 'system14721');
/** Whether a controller is a newer one with a serial number. Only these have backups and a time zone. */
export const hasSerialNumber = (system: SystemRecord) => isAny(system, 'system14723', 'system14725', 'system14726');

const linkClasses = { wifi: WifiRecord, gsm: GsmLinkRecord };

const linksOf = ({ json }: ObjectRecord) => new SystemRecord(json).links;

/**
 * One of a controller's links to the cloud, and its holder, which sends changes of the link's own settings. Links come
 * within the JSON of their controller.
 */
export function useLink<T extends keyof typeof linkClasses>(system: ObjectHolder, type: T) {
  const { objects } = useHub();
  useParts(system, linksOf);
  const linkRecord = linksOf(system.record).find((link) => link instanceof linkClasses[type]);
  const holder = linkRecord && linkRecord.id >= 0 ? holderOf(objects, linkRecord) : undefined;
  const latestJson = holder?.record.json ?? linkRecord?.json;
  return { holder, link: latestJson && (new linkClasses[type](latestJson) as InstanceType<(typeof linkClasses)[T]>) };
}
