import type { App } from '../../core/app';
import { serialNumber } from '../../core/catalog/binding/facts';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
import { accountSystems } from '../../core/lists/filters';
import { wholeSystems } from '../../core/lists/wholeSystems';
import { logLine } from '../../core/log/logLine';
import { deviceKind } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { withTimeout, StaleAnswer } from '../../core/turns';

const timeout = 10_000;
const concurrency = 8;

export interface Controllers {
  objects: readonly CloudObject[];
  /** Whether some details couldn't be loaded in time. */
  isPartial: boolean;
}

/** Loads the account's controllers with all details, as far as they arrive within ten seconds. */
export async function controllersOf({ access }: App, hub: Hub): Promise<Controllers> {
  const deadline = Date.now() + timeout;
  const { epoch } = access;
  const checkAccount = () => {
    if (access.epoch !== epoch) throw new StaleAnswer();
  };
  let isPartial = false;
  const noteMissing = (failure: unknown): undefined => {
    checkAccount();
    logLine(`A controller is told of as far as it is known: ${failure}`);
    isPartial = true;
  };
  // If the list fails, there is time left to load each known controller.
  const listedControllers = await wholeSystems(hub.lists, timeout / 2).catch(noteMissing);
  const ids = listedControllers?.map(({ id }) => id) ?? accountSystems(hub.lists).ids ?? [];
  const controllersById = new Map(listedControllers?.map((object) => [object.id, object]));
  const remainingIds = ids.values();
  const fetchRemaining = async () => {
    for (const id of remainingIds) {
      checkAccount();
      const fetched = withTimeout(
        () => hub.objects.fetchObject(id, deviceKind),
        Math.max(deadline - Date.now(), 0),
        () => new Error('Too late'),
      );
      await fetched.then((object) => controllersById.set(id, object), noteMissing);
    }
  };
  await Promise.all(Array.from({ length: concurrency }, fetchRemaining));
  checkAccount();
  const objects = ids.map((id) => controllersById.get(id)).filter((object) => object !== undefined);
  return { objects, isPartial };
}

/** The serial numbers of the account's controllers, for a message to support. Empty if they can't be loaded. */
export async function serialNumbers(app: App, hub: Hub): Promise<string> {
  try {
    const numbers =
      app.access.cabinet === 'new'
        ? (await wholeSystems(hub.lists, timeout)).map((object) => serialNumber(object))
        : (await app.oldCabinet.legacyListItems('objects/list_systems', { start: 0, amount: 100 })).map((system) =>
            readJsonPath(['info', 'ident'], system, 'text'),
          );
    return numbers.filter(Boolean).join(', ');
  } catch (failure) {
    logLine(`Серийные номера систем не получены: ${failure}`);
    return '';
  }
}
