import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { perAccount } from '../accounts';
import { allowOnly, refuse } from '../answers';
import type { Cloud } from '../cloud';

type Model = [code: number, name: string, func: number];

const brand = (code: number, name: string, ...models: Model[]) => ({
  code,
  name,
  models: Object.fromEntries(models.map(([key, model, func]) => [key, { code: key, name: model, func }])),
});

/** The boilers that the adapters support. */
const boilers = {
  revision: 1,
  protocols: {
    22: {
      id: 22,
      name: 'OpenTherm',
      code: 0x1024013,
      brands: {
        0: brand(0, 'all_brands', [0, 'all_models', 1]),
        1: brand(1, 'Baxi', [1, 'Eco Four', 12], [2, 'Luna', 13]),
        4: brand(4, 'Bosch', [1, 'Gaz 6000', 24]),
      },
    },
    24: {
      id: 24,
      name: 'eBUS',
      code: 0x1024014,
      brands: { 3: brand(3, 'BAXI ', [5, 'luna', 5]), 2: brand(2, 'Protherm', [1, 'Gepard', 1]) },
    },
  },
  bindings: [
    { protocol_id: 22, device_type: 0x1024013 },
    { protocol_id: 24, device_type: 0x1024014 },
  ],
};

const monthlyUsage = 250;

/** Reference data for settings: boilers, and the tariffs of meters. */
export function references(cloud: Cloud) {
  cloud.newCabinet('GET', 'references/boilers', () => boilers);

  const tariffs = perAccount(() => new Map<number, JsonMap>());
  cloud.newCabinet('GET', 'devices/:id/meter_tariffs', ({ user, id }) => {
    if (!user.home.objects.has(id)) return refuse('objectNotFound');
    const day = { name: 'Day', price: 6.5, raraz: 25_200, end: 82_800 };
    const night = { name: 'Night', price: 3, raraz: 82_800, end: 25_200 };
    return tariffs(user).get(id) ?? { name: 'Two tariffs', tariffs: [day, night] };
  });
  cloud.newCabinet('POST', 'devices/tariffs', ({ user, params }) => {
    allowOnly(params, 'object_id', 'name', 'tariffs');
    const { object_id, name = null } = params;
    if (!user.home.objects.has(Number(object_id))) return refuse('objectNotFound');
    tariffs(user).set(Number(object_id), { name, tariffs: tariffsIn(params) });
    return {};
  });
  cloud.newCabinet('POST', 'devices/tariffs_calculator', ({ params }) => {
    allowOnly(params, 'object_id', 'tariffs', 'raraz', 'end');
    const { raraz, end } = params;
    const rows = tariffsIn(params);
    if (typeof raraz !== 'number' || typeof end !== 'number') return refuse('invalidParameters');
    if (!rows.length || end <= raraz) return refuse('noMeterReadings');
    const prices = rows.map(({ price }) => Number(price));
    const months = (end - raraz) / (30 * 24 * 3600);
    const average = prices.reduce((sum, price) => sum + price, 0) / prices.length;
    return { cost: Math.round(100 * average * monthlyUsage * months) / 100, currency: 'RUB' };
  });
}

/** The tariffs in the parameters, each with its hours in seconds from midnight. */
function tariffsIn({ tariffs }: JsonMap): JsonMap[] {
  const isTariff = (row: Json): row is JsonMap =>
    isJsonMap(row) &&
    Object.keys(row).toSorted().join() === 'end,name,price,raraz' &&
    typeof row.name === 'string' &&
    typeof row.price === 'number' &&
    [row.raraz, row.end].every(Number.isInteger);
  if (!Array.isArray(tariffs) || !tariffs.every(isTariff)) throw refuse('invalidParameters');
  return tariffs;
}
