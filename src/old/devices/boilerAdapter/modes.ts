import { readJsonPath } from '../../../core/json/read';
import { chosenBoiler, usesBoilerCatalog } from '../../../core/model/old/adapterBoilers';
import { boilerBus } from '../../../core/model/old/boilerBus';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';

/** The modes of a boiler: it follows the coolant's temperature, a room's, or the weather. */
export const boilerModes = { byCoolant: 0, byAir: 1, byWeather: 2 } as const;

/** The modes that the chosen boiler offers; empty if it has only one. */
export function modesOf(adapter: ObjectRecord): number[] {
  const flag = (usesBoilerCatalog(adapter) && chosenBoiler(adapter).model?.flag) || 1;
  return flag === 1 ? [] : Object.values(boilerModes).filter((mode) => flag & (1 << mode));
}

export function boilerMode({ json }: ObjectRecord): number {
  const mode = readJsonPath(['config', 'boiler_mode'], json, 'integer');
  return mode === boilerModes.byAir || mode === boilerModes.byWeather ? mode : boilerModes.byCoolant;
}

/** Whether the boiler's errors can be reset. On an eBus, only one brand supports it; on a BSB, none does. */
export function canReset(adapter: ObjectRecord): boolean {
  const bus = boilerBus(adapter);
  if (bus !== 'eBus') return bus !== 'BSB';
  return boilerName(adapter).toLowerCase().includes('ariston');
}

function boilerName(adapter: ObjectRecord): string {
  const { brandId, brand } = chosenBoiler(adapter);
  if (brandId && usesBoilerCatalog(adapter)) return brand?.name ?? '';
  const model = readJsonPath(['config', 'boiler_model'], adapter.json, 'integer') ?? -1;
  return (adapter instanceof BoilerAdapterRecord && adapter.allowedModels.get(model)) || '';
}
