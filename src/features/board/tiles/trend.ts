import { currentCatalog } from '../../../core/catalog/catalog';
import type { TilePreset } from '../../../core/catalog/widgets';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { boilerHotWater, boilerHotWaterChart } from './presets';

const buderusPaths: Readonly<Record<number, string>> = {
  2: 'dashboard.outside.smoothed',
  3: 'dashboard.dhw.actual',
  4: 'dashboard.supply.actual',
  5: 'dashboard.return.actual',
  14: 'dashboard.room.actual',
  15: 'dashboard.supply.actual',
};

/** The path of the current value that a tile's line chart follows. */
export function trendPath(object: CloudObject, { id, sparkline }: TilePreset): string {
  const { kind, phases } = currentCatalog().widgetOf(object.type) ?? {};
  switch (kind) {
    case 'boiler':
      return id === boilerHotWater || id === boilerHotWaterChart
        ? 'dashboard.dhw.temperature'
        : 'dashboard.heating.temperature';
    case 'circuit':
      return 'dashboard.actual';
    case 'energy':
      return phases === 3 ? 'dashboard.total_power' : 'dashboard.phases.a.power';
    case 'mixer':
      return 'dashboard.coolant.value';
    case 'buderus':
      return buderusPaths[sparkline?.line ?? 0] ?? 'state.value';
    default:
      return 'state.value';
  }
}
