import { malfunction, offline } from '../../../model/systemStatus';
import type { CloudObject } from '../../../objects/cloudObject';
import { objectStatus } from '../status';
import { activeFaults, blockModules, buderusKind, cascadeBoilers, isReporting, numberAt } from './modules';

export const isOffline = (block: CloudObject) => numberAt(block, 'state.status') === offline;

/** The current faults of a module, or its state if it isn't connected. */
export const faultsOrState = (module: CloudObject) =>
  isReporting(module) ? activeFaults(module) : [objectStatus(module).label];

/** The tone of an installation's tile, derived from its modules. Undefined if its own state is enough. */
export function blockTone(block: CloudObject): 'offline' | 'alarm' | 'other' | undefined {
  if (buderusKind(block.type) !== 'block') return undefined;
  if (isOffline(block)) return 'offline';
  if (numberAt(block, 'state.status') === malfunction || activeFaults(block).length) return 'alarm';
  const modules = blockModules(block);
  const working = modules.flatMap(heatSourcesWork);
  if (working.length && !working.includes(true)) return 'alarm';
  return modules.some((module) => faultsOrState(module).length) ? 'other' : undefined;
}

/** Whether each heat source of a module works. */
function heatSourcesWork(module: CloudObject): boolean[] {
  const isConnected = isReporting(module);
  switch (buderusKind(module.type)) {
    case 'fm458': {
      const boilers = cascadeBoilers(module);
      return isConnected && boilers.length ? boilers.map(({ errors }) => !errors.length) : [false];
    }
    case 'fm447':
      return [isConnected];
    case 'boiler':
      return [isConnected && !activeFaults(module).length];
    default:
      return [];
  }
}
