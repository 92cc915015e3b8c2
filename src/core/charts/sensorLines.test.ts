import { expect, test } from 'vitest';
import { runCatalog } from '../catalog/catalog';
import { parseCatalog } from '../catalog/parseCatalog';
import { smallDocument, smallType } from '../catalog/smallDocument';
import { CloudObject } from '../objects/cloudObject';
import { sensorLines } from './sensorLines';

test.each([
  [{ path: 'settings.sensors', own: false }, ['Door 3.1', 'Window 4.1']],
  [{ path: 'settings.sensors' }, ['own 5.2', 'Door 3.1', 'Window 4.1']],
])('a programme shows the states of the sensors that it watches: %j', (sensorsGraph, lanes) => {
  const programme = smallType('0x02001001', {
    sensorsGraph,
    graph: { bands: [{ line: 2, caption: 'own' }] },
  });
  const sensor = smallType('0x01005001', {
    graph: { bands: [{ line: 1, caption: 'one' }], panels: [{ series: [{ line: 2, caption: 'one' }] }] },
  });
  runCatalog(parseCatalog(JSON.stringify(smallDocument([programme, sensor]))));
  const object = new CloudObject({ id: 5, type: 0x2001001, settings: { sensors: [3, 9, 4] } });
  const sensorOf = (id: number, name: string) => new CloudObject({ id, name, type: 0x1005001 });
  object.relatedObjects = [object, sensorOf(4, 'Window'), sensorOf(3, 'Door'), sensorOf(8, 'Roof')];
  const { graph, sources } = sensorLines(object)!;
  const read = graph.order.map((line) => {
    const { object: source, line: own } = sources.get(line)!;
    return `${graph.axes.get(graph.series.get(line)!.axis)!.caption} ${source.id}.${own}`;
  });
  expect(read).toEqual(lanes);
  object.areSettingsLoaded = true;
  const isLoading = () => sensorLines(object)!.isLoading;
  object.setAbsent([]);
  expect(isLoading()).toBe(true);
  object.setAbsent([9]);
  expect(isLoading()).toBe(false);
  expect(sensorLines(sensorOf(3, 'Door'))).toBeUndefined();
});
