import { isKind, type KindName, kindCodeOf } from '../../../core/model/kinds';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { GsmLinkRecord, SystemRecord, WifiRecord } from '../../../core/model/records/systems';
import { holderOf, type ObjectHolder } from '../../../core/objects/objectHolder';
import { useHub } from '../../../ui/appContext';
import { useParts } from '../parts/useParts';

/** A controller as it is now. */
export const systemOf = ({ record }: ObjectHolder) => new SystemRecord(record.json);

const isAny = (system: SystemRecord, ...kinds: KindName[]) => kinds.some((kind) => isKind(system, kind));

/** It has been added, but has never come to the cloud. */
export const isNew = (system: SystemRecord) => kindCodeOf(system) === 14719;
export const hasWifi = (system: SystemRecord) => !isAny(system, 'system14720', 'system14721');
/** The later ones. Only these save their settings in the cloud, and know their time zone. */
export const hasSerialNumber = (system: SystemRecord) => isAny(system, 'system14723', 'system14725', 'system14726');

const classes = { wifi: WifiRecord, gsm: GsmLinkRecord };

const linksOf = ({ json }: ObjectRecord) => new SystemRecord(json).links;

/**
 * One of a controller's links, and its holder: what is set on a link is sent to the link. The cloud hands links out with
 * their controller.
 */
export function useLink<T extends keyof typeof classes>(system: ObjectHolder, type: T) {
  const { objects } = useHub();
  useParts(system, linksOf);
  const part = linksOf(system.record).find((link) => link instanceof classes[type]);
  const holder = part && part.id >= 0 ? holderOf(objects, part) : undefined;
  const newest = holder?.record.json ?? part?.json;
  return { holder, link: newest && (new classes[type](newest) as InstanceType<(typeof classes)[T]>) };
}
