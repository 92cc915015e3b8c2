import { readJsonPath } from '../../json/read';
import { typeCode } from '../../model/typeCode';
import { runningCatalog } from '../catalog';

/** Controllers whose programmes can't be made from here. */
const oldSystems = [0x1001007, 0x1001008];
const oldGenerations: readonly unknown[] = ['Velton', 'Brakko'];

/** The types of the programmes that an object of this type can hold. */
export function hostedProgrammes(type: number): number[] {
  const catalog = runningCatalog();
  const { isSystem, kind } = typeCode(type);
  const generation = readJsonPath(['legacy', 'generation'], catalog?.types.get(type), 'text');
  const isOld = oldSystems.includes(type) || ((isSystem || kind === 2) && oldGenerations.includes(generation));
  return isOld ? [] : (readJsonPath(['programs'], catalog?.config(type), 'integers') ?? []);
}
