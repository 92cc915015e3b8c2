import { readJsonPath } from '../../json/read';
import { isOldGeneration } from '../../model/removable';
import { runningCatalog } from '../catalog';

/** The types of the programmes that an object of this type can hold. */
export function hostedProgrammes(type: number): number[] {
  const catalog = runningCatalog();
  if (isOldGeneration(type, catalog?.types.get(type))) return [];
  return readJsonPath(['programs'], catalog?.config(type), 'integers') ?? [];
}
