import { readJsonPath } from '../../../core/json/read';
import { chosenBoiler, usesBoilerCatalog } from '../../../core/model/adapterBoilers';
import { kindCodeOf } from '../../../core/model/kinds';
import { BoilerAdapterRecord } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';

/** The modes of a boiler: it follows the coolant's temperature, a room's, or the weather. */
export const [byCoolant, byAir, byWeather] = [0, 1, 2];

/** The modes that the chosen boiler offers; empty if it has only one. */
export function modesOf(adapter: ObjectRecord): number[] {
  const flag = (usesBoilerCatalog(adapter) && chosenBoiler(adapter).model?.flag) || 1;
  return flag === 1 ? [] : ([byCoolant, byAir, byWeather].filter((mode) => flag & (1 << mode!)) as number[]);
}

export function boilerMode({ json }: ObjectRecord): number {
  const mode = readJsonPath(['config', 'boiler_mode'], json, 'integer');
  return mode === byAir || mode === byWeather ? mode : 0;
}

const [ebus, bsb] = [[2, 4], 32];

/** Whether the boiler's errors can be reset. On an eBus, only one brand supports it; on a BSB, none does. */
export function canReset(adapter: ObjectRecord): boolean {
  const kind = kindCodeOf(adapter) ?? 0;
  if (!ebus.includes(kind)) return kind !== bsb;
  return boilerName(adapter).toLowerCase().includes('ariston');
}

function boilerName(adapter: ObjectRecord): string {
  const { brandId, brand } = chosenBoiler(adapter);
  if (brandId && usesBoilerCatalog(adapter)) return brand?.name ?? '';
  const model = readJsonPath(['config', 'boiler_model'], adapter.json, 'integer') ?? -1;
  return (adapter instanceof BoilerAdapterRecord && adapter.allowedModels.get(model)) || '';
}
