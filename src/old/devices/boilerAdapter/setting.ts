import type { Bound } from '../../../core/bound';
import { hasFirmwareSince } from '../../../core/model/controller';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { bindDevice } from '../../../core/objects/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/objectHolder';
import { programmeLock } from '../parts/programmeLock';

export const command = 'send_opentherm_program_3x_system';

/** With firmware newer than this date, controllers run boilers by their programmes alone. */
const leadsSince = new Date(2022, 10, 1);

export const isLedByController = (adapter: ObjectRecord) => hasFirmwareSince(adapter, leadsSince);

interface Options {
  /** Whether the setting is locked while a programme controls the boiler. */
  canBeHeld?: boolean;
  /** How many stale snapshots of the adapter the change overrides; without it, all of the next 20 seconds. */
  staleSnapshots?: 1;
  missing?: number;
}

export const bindSwitch = (
  adapter: ObjectHolder,
  key: string,
  { canBeHeld, staleSnapshots }: Options = {},
): Bound<boolean> =>
  bindDevice(adapter, {
    at: `config.${key}`,
    type: 'flag',
    command,
    staleSnapshots,
    ...(canBeHeld && programmeLock(adapter.record, leadsSince)),
  });

export const bindNumber = (adapter: ObjectHolder, key: string, { canBeHeld, ...more }: Options = {}): Bound<number> =>
  bindDevice(adapter, {
    at: `config.${key}`,
    type: 'number',
    command,
    ...more,
    ...(canBeHeld && programmeLock(adapter.record, leadsSince)),
  });
