import type { App } from '../../core/app';
import { serialNumber } from '../../core/catalog/binding/facts';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
import { accountSystems } from '../../core/lists/filters';
import { wholeSystems } from '../../core/lists/wholeSystems';
import { logLine } from '../../core/log/logLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import { inTime, StaleAnswer } from '../../core/turns';

const limit = 10_000;
const atOnce = 8;

export interface Controllers {
  objects: readonly CloudObject[];
  /** Not all that should be told of them could be asked in time. */
  isPartial: boolean;
}

/** The account's controllers with all their details, as far as they come within ten seconds. */
export async function controllersOf({ access }: App, hub: Hub): Promise<Controllers> {
  const end = Date.now() + limit;
  const { epoch } = access;
  const left = () => {
    if (access.epoch !== epoch) throw new StaleAnswer();
    return Math.max(end - Date.now(), 0);
  };
  let isPartial = false;
  const miss = (failure: unknown): undefined => {
    left();
    logLine(`A controller is told of as far as it is known: ${failure}`);
    isPartial = true;
  };
  // If the list doesn't come, there is time left to ask for each that is known.
  const listed = await wholeSystems(hub.lists, limit / 2).catch(miss);
  const ids = listed?.map(({ id }) => id) ?? accountSystems(hub.lists).ids ?? [];
  const found = new Map(listed?.map((object) => [object.id, object]));
  const waiting = ids.values();
  const ask = async () => {
    for (const id of waiting) {
      const fetched = inTime(
        () => hub.objects.fetchObject(id, 1),
        left(),
        () => new Error('Too late'),
      );
      await fetched.then((object) => found.set(id, object), miss);
    }
  };
  await Promise.all(Array.from({ length: atOnce }, ask));
  left();
  return { objects: ids.flatMap((id) => found.get(id) ?? []), isPartial };
}

/** The serial numbers of the account's controllers for a mail; what can't be asked stays away. */
export async function serialNumbers(app: App, hub: Hub): Promise<string> {
  try {
    const numbers =
      app.access.cabinet === 'new'
        ? (await wholeSystems(hub.lists, limit)).map((object) => serialNumber(object))
        : (await app.oldCabinet.legacyListItems('objects/list_systems', { start: 0, amount: 100 })).map((system) =>
            readJsonPath(['info', 'ident'], system, 'text'),
          );
    return numbers.filter(Boolean).join(', ');
  } catch (failure) {
    logLine(`Серийные номера систем не получены: ${failure}`);
    return '';
  }
}
