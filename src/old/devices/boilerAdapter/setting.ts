/*
 * Binds single entries of an adapter's config to on/off and numeric controls, and sends their
 * changes through one shared command. Both binders leave the work to bindDevice. A lockable
 * setting also gets what programmeLock returns for the record and the same date that
 * isLedByController compares the firmware with.
 */
import type { Bound } from '../../../core/bound';
import { hasFirmwareSince } from '../../../core/model/old/controller';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { bindDevice, type DeviceSetting } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { programmeLock } from '../parts/programmeLock';

export const adapterCommand = 'send_opentherm_program_3x_system';

/** With firmware newer than this date, controllers run boilers by their programmes alone. */
const leadsSince = new Date(2022, 10, 1);

/**
 * Months count from zero in the Date constructor, so the 10 in leadsSince is November.
 */
export const isLedByController = (adapter: ObjectRecord) => hasFirmwareSince(adapter, leadsSince);

interface Options extends Pick<DeviceSetting<'number'>, 'staleSnapshots' | 'missing'> {
  /** Whether the setting is locked while a programme controls the boiler. */
  isLockable?: boolean;
}

export const bindSwitch = (
  adapter: ObjectHolder,
  key: string,
  { isLockable, staleSnapshots }: Options = {},
): Bound<boolean> =>
  bindDevice(adapter, {
    at: `config.${key}`,
    type: 'flag',
    command: adapterCommand,
    staleSnapshots,
    ...(isLockable && programmeLock(adapter.record, leadsSince)),
  });

/**
 * The lock is spread last, so its fields win over equal ones in the options; without isLockable
 * the spread adds nothing.
 */
export const bindNumber = (
  adapter: ObjectHolder,
  key: string,
  { isLockable, ...options }: Options = {},
): Bound<number> =>
  bindDevice(adapter, {
    at: `config.${key}`,
    type: 'number',
    command: adapterCommand,
    ...options,
    ...(isLockable && programmeLock(adapter.record, leadsSince)),
  });
