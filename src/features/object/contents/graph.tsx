/*
 * Fills an object's tab with its chart, drawn by ObjectChart.
 */
import { ObjectChart } from '../charts/ObjectChart';
import type { TabProps } from '../contents';

export default function Graph({ object }: TabProps) {
  return <ObjectChart object={object} />;
}
