import { kindOf, type KindName } from '../../core/model/old/kinds';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { ModelLine } from '../hardware/ports';

const linesByKind: Partial<Record<KindName, ModelLine>> = {
  system14720: '3.0',
  system14721: '3.1',
  system14722: '3.2',
  system14723: '3.3',
  system14725: '4.0',
  system14726: 'Vudez',
  system14727: 'Varno',
};

/** A controller's hardware version. */
export function modelLineOfRecord(system: ObjectRecord): ModelLine {
  const name = kindOf(system).kindNames.find((each) => each in linesByKind);
  return (name && linesByKind[name]) ?? '';
}
