import { deviceNames } from '../catalog/binding/deviceNames';
import { objectGraph } from '../catalog/binding/graph';
import { relatedObject } from '../catalog/binding/values';
import { catalogIfLoaded } from '../catalog/catalog';
import type { GraphAxis, GraphSeries } from '../catalog/graphs';
import { sensorsGraph } from '../catalog/graphs';
import type { CloudObject } from '../objects/cloudObject';
import { referencesIn } from '../objects/neededObjects';
import type { ChartLines, LineSource } from './chart';

interface SensorLines extends ChartLines {
  /** Whether some of the sensors are still loading. */
  isLoading: boolean;
}

/** The lanes of a programme and of the sensors that it watches; undefined for objects that watch none. */
export function sensorLines(object: CloudObject): SensorLines | undefined {
  const sensorList = catalogIfLoaded()?.view(object.type, sensorsGraph);
  if (!sensorList) return undefined;
  const ids = referencesIn(object.valueAt(sensorList.path)).map(([id]) => id);
  const sensors = ids.flatMap((id) => relatedObject(object, id) ?? []);
  const names = deviceNames(sensors);
  const isLoading = ids.some((id) => !relatedObject(object, id) && !object.isAbsent(id));
  const axes = new Map<string, GraphAxis>();
  const series = new Map<number, GraphSeries>();
  const sources = new Map<number, LineSource>();
  const addLane = (source: LineSource, lane: GraphSeries, caption: string) => {
    const line = series.size + 1;
    const axis = `lane${line}`;
    axes.set(axis, { isPanel: false, caption, unit: '', precision: 0 });
    series.set(line, { ...lane, axis, caption });
    sources.set(line, source);
  };
  const lanesOf = (owner: CloudObject) =>
    Array.from(objectGraph(owner)?.series ?? []).filter(([, { kind }]) => kind === 'band');
  if (sensorList.hasOwn) for (const [line, lane] of lanesOf(object)) addLane({ object, line }, lane, lane.caption);
  for (const sensor of sensors)
    for (const [line, lane] of lanesOf(sensor).slice(0, 1))
      addLane({ object: sensor, line }, lane, names.get(sensor.id)!);
  return { kind: 'sensors', graph: { isView: false, axes, series, order: [...series.keys()] }, sources, isLoading };
}
