import { useEffect, useMemo } from 'react';
import { deepCopyJson } from '../../core/json/write';
import { isKind, type KindName, kindCodeOf } from '../../core/model/kinds';
import { parseObjectRecord } from '../../core/model/records/parse';
import { GsmLinkRecord, SystemRecord, WifiRecord } from '../../core/model/records/systems';
import { holderOf, type ObjectHolder } from '../../core/objects/objectHolder';
import { useHub } from '../../ui/appContext';

/** A controller as it is now. */
export const systemOf = ({ record }: ObjectHolder) => new SystemRecord(record.json);

const isAny = (system: SystemRecord, ...kinds: KindName[]) => kinds.some((kind) => isKind(system, kind));

/** It has been added, but has never come to the cloud. */
export const isNew = (system: SystemRecord) => kindCodeOf(system) === 14719;
export const hasWifi = (system: SystemRecord) => !isAny(system, 'system14720', 'system14721');
/** The later ones. Only these save their settings in the cloud, and know their time zone. */
export const hasSerialNumber = (system: SystemRecord) => isAny(system, 'system14723', 'system14725', 'system14726');

const classes = { wifi: WifiRecord, gsm: GsmLinkRecord };

/**
 * One of a controller's links, and its holder: what is set on a link is sent to the link. The cloud hands links out with
 * their controller, whose newer copies go on to the holder.
 */
export function useLink<T extends keyof typeof classes>(system: ObjectHolder, type: T) {
  const { objects } = useHub();
  const json = systemOf(system).links.find((link) => link instanceof classes[type])?.json;
  const copy = useMemo(() => json && deepCopyJson(json), [json]);
  const record = copy && parseObjectRecord(copy);
  const holder = record && record.id >= 0 ? holderOf(objects, record) : undefined;
  useEffect(() => {
    if (holder && copy) holder.take(copy, system.askedAt);
  }, [holder, copy, system]);
  const newest = holder?.record.json ?? copy;
  return { holder, link: newest && (new classes[type](newest) as InstanceType<(typeof classes)[T]>) };
}
