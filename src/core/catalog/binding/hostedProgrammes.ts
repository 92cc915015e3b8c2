import { isOldGeneration } from '../../model/removable';
import { catalogIfLoaded } from '../catalog';
import { hostedPrograms } from '../typeFacts';

/** The types of the programmes that an object of this type can hold. */
export function hostedProgrammes(type: number): readonly number[] {
  const catalog = catalogIfLoaded();
  if (!catalog || isOldGeneration(type, catalog.types.get(type))) return [];
  return catalog.view(type, hostedPrograms);
}
