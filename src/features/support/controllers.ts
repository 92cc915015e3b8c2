import { serialNumber } from '../../core/catalog/binding/facts';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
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
  const miss = (failure: unknown) => {
    left();
    logLine(`A controller is told of as far as it is known: ${failure}`);
    isPartial = true;
  };
  const objects = await wholeSystems(hub.lists, limit).catch((failure: unknown) => {
    miss(failure);
    return [];
  });
  const found = [...objects];
  const waiting = found.keys();
  const ask = async () => {
    for (const at of waiting) {
      const fetched = inTime(
        () => hub.objects.fetchObject(found[at]!.id, 1),
        left(),
        () => new Error('Too late'),
      );
      await fetched.then((object) => (found[at] = object), miss);
    }
  };
  await Promise.all(Array.from({ length: atOnce }, ask));
  left();
  return { objects: found, isPartial };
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
