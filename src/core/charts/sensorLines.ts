import { objectGraph } from '../catalog/binding/graph';
import { catalogIfLoaded } from '../catalog/catalog';
import type { GraphAxis, GraphSeries } from '../catalog/graphs';
import { sensorsGraph } from '../catalog/graphs';
import type { CloudObject } from '../objects/cloudObject';
import type { ChartLines, LineSource } from './chart';

interface SensorLines extends ChartLines {
  /** Whether some of the sensors are still loading. */
  isLoading: boolean;
}

/** The lanes of a programme and of the sensors that it watches; undefined for objects that watch none. */
export function sensorLines(object: CloudObject): SensorLines | undefined {
  const sensorList = catalogIfLoaded()?.view(object.type, sensorsGraph);
  if (!sensorList) return undefined;
  const value = object.valueAt(sensorList.path);
  const ids = Array.isArray(value) ? value : [];
  const sensors = ids.flatMap((id) => object.relatedObjects.filter((other) => other.id === id).slice(0, 1));
  const isLoading = ids.some(
    (id) => Number(id) > 0 && !sensors.some((sensor) => sensor.id === id) && !object.isAbsent(Number(id)),
  );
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
    for (const [line, lane] of lanesOf(sensor).slice(0, 1)) addLane({ object: sensor, line }, lane, sensor.name);
  return { kind: 'sensors', graph: { isView: false, axes, series, order: [...series.keys()] }, sources, isLoading };
}
