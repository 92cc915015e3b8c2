import { ObjectChart } from '../charts/ObjectChart';
import type { TabProps } from '../contents';

/** The object's chart. */
export default function Graph({ object }: TabProps) {
  return <ObjectChart object={object} />;
}
