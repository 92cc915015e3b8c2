/*
 * Stands in for the cloud when a sample's control sends a request: it picks a fixed answer by the
 * path and returns it after a delay, so that the waiting state can be seen. The boiler list is the
 * only answer that depends on the type.
 */
import { currentCatalog } from '../../core/catalog/catalog';
import { baseOf } from '../../core/catalog/typeFacts';
import type { JsonMap } from '../../core/json/json';

const responseDelay = 1000;

/** Answers the requests that the controls of a sample object send to the cloud. */
export async function answerRequest(path: string, type: number): Promise<JsonMap> {
  // Chosen before the wait, so it reflects the catalog at the time of the call, and an error here
  // rejects without the delay.
  const answer = responseTo(path, type);
  await new Promise((resolve) => setTimeout(resolve, responseDelay));
  return answer;
}

function responseTo(path: string, type: number): JsonMap {
  // The list is bound to the base type where there is one, otherwise to the type itself.
  if (path === 'references/boilers') return boilers(baseOf(currentCatalog().types.get(type)) ?? type);
  if (path.endsWith('meter_tariffs'))
    return {
      name: 'Локальные тарифы',
      tariffs: [
        { name: 'День', price: 6.5, raraz: 25_200, end: 82_800 },
        { name: 'Ночь', price: 3, raraz: 82_800, end: 25_200 },
      ],
    };
  if (path.endsWith('tariffs_calculator')) return { cost: 1234.56, currency: 'RUB' };
  // Any other path counts as a successful request.
  return { success: true };
}

const model = (code: number, name: string, func: number) => ({ [code]: { code, name, func } });
/**
 * Models and brands are maps with one member, keyed by code, and are merged here. Codes must
 * differ within a brand, because a later one replaces an earlier one.
 */
const brand = (code: number, name: string, ...models: JsonMap[]) => ({
  [code]: { code, name, models: Object.assign({}, ...models) as JsonMap },
});

/** Some names differ only in case and spaces, as in the real list. */
const boilers = (type: number): JsonMap => ({
  revision: 1,
  protocols: {
    22: {
      id: 22,
      name: 'OpenTherm',
      code: 20,
      brands: {
        ...brand(0, 'all_brands', model(0, 'all_models', 1)),
        ...brand(1, 'Baxi', model(1, 'Eco Four', 12), model(2, 'Luna', 13)),
        ...brand(4, 'Bosch', model(1, 'Gaz 6000', 24)),
      },
    },
    24: {
      id: 24,
      name: 'eBUS',
      code: 21,
      brands: { ...brand(3, 'BAXI ', model(5, 'luna', 5)), ...brand(2, 'Protherm', model(1, 'Gepard', 1)) },
    },
  },
  bindings: [{ protocol_id: 22, device_type: type }],
});
