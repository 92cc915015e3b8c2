import type { CloudObject } from '../../../objects/cloudObject';
import { objectStatus } from '../status';
import { activeFaults, blockModules, buderusKind, cascadeBoilers, isReporting, numberAt } from './modules';

export const isOffline = (block: CloudObject) => numberAt(block, 'state.status') === 0;

/** Of a module that doesn't report nothing is known but that. */
export const troublesOf = (module: CloudObject) =>
  isReporting(module) ? activeFaults(module) : [objectStatus(module).label];

/** What the tile of an installation shall show by its colour, when its own state alone would say too little. */
export function blockTone(block: CloudObject): 'offline' | 'alarm' | 'other' | undefined {
  if (buderusKind(block.type) !== 'block') return undefined;
  if (isOffline(block)) return 'offline';
  if (numberAt(block, 'state.status') === 4 || activeFaults(block).length) return 'alarm';
  const modules = blockModules(block);
  const working = modules.flatMap(worksIn);
  if (working.length && !working.includes(true)) return 'alarm';
  return modules.some((module) => troublesOf(module).length) ? 'other' : undefined;
}

/** Of each heat source in a module, whether it works. */
function worksIn(module: CloudObject): boolean[] {
  const isThere = isReporting(module);
  switch (buderusKind(module.type)) {
    case 'fm458': {
      const boilers = cascadeBoilers(module);
      return isThere && boilers.length ? boilers.map(({ errors }) => !errors.length) : [false];
    }
    case 'fm447':
      return [isThere];
    case 'boiler':
      return [isThere && !activeFaults(module).length];
    default:
      return [];
  }
}
