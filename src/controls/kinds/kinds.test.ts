import { expect, test } from 'vitest';
import { openTestObject, withSettings } from '../../core/catalog/binding/testObject';
import { controlsOf } from '../../core/catalog/binding/values';
import type { CircuitsControl, ObjectControl } from '../../core/catalog/controls';
import type { JsonMap } from '../../core/json/json';
import { parseCloudJson } from '../../core/json/order';
import { CloudObject } from '../../core/objects/cloudObject';
import { CircuitList } from './circuits';
import { inversionOf } from './ObjectSetting';
import { readMoment, readTime, writeTime } from './timeValue';
import { filtersFor } from './useChoice';

const settled = () => new Promise((resolve) => setTimeout(resolve));
const february = { year: 2024, month: 2, day: 29, hour: 7, minute: 5, second: 9 };

test('times of day, clocks and days are converted from and to the seconds of controllers', () => {
  expect(readTime('time', 90_000)).toMatchObject({ hour: 1, minute: 0 });
  expect(readTime('time', -60)).toMatchObject({ hour: 23, minute: 59 });
  expect([readTime('clock', 0), readTime('clock', 4294967296)]).toEqual([undefined, undefined]);
  expect(readTime('datetime', 0)).toMatchObject({ month: 1, day: 1 });
  expect(writeTime('time', february)).toBe(7 * 3600 + 5 * 60);
  expect(readTime('clock', writeTime('clock', february))).toEqual(february);
  expect(writeTime('datetime', february)).toBe(58 * 86_400);
});

test('a moment is shown by the controller’s clock, and invalid seconds give none', () => {
  expect(readMoment(1_700_000_000.9)).toMatchObject({ year: 2023, month: 11, day: 14, hour: 22, minute: 13 });
  expect([0, '1700000000', undefined, 8_640_000_000_001].map(readMoment)).not.toContainEqual(expect.anything());
});

test('the request for objects includes only those that a setting accepts', () => {
  const source = { id: 'o', kind: 'object', path: 'settings.pump.id', types: [7], onlyUnblocked: true };
  const filtersWith = (more: JsonMap) => {
    const { object } = openTestObject(withSettings({ ...source, ...more }), { system_id: 412 });
    return filtersFor(object, controlsOf(object)[0] as ObjectControl);
  };
  expect(filtersWith({})).toEqual({ types: [7], system_ids: 412, only_unblocked: 'true' });
  expect(filtersWith({ types: [], onlyUnblocked: false, presetField: 'pump_device' })).toEqual({
    system_ids: 412,
    preset_object_field: 'pump_device',
    preset_object_id: '5',
  });
});

test.each([
  ['settings.boiler_device.id', 5, 'Инверсия: реле включено — котёл не работает'],
  ['settings.pump_device.id', 6, 'Инверсия: реле отключено — насос работает'],
  ['settings.pump_device.id', 7, undefined],
  ['settings.valve.id', 5, undefined],
])('the hint below %s for an inverted relay in state %i is %s', (path, status, text) => {
  const device = { id: 9, inversion: true };
  const { object } = openTestObject({}, { settings: { boiler_device: device, pump_device: device, valve: device } });
  object.relatedObjects = [new CloudObject({ id: 9, type: 0x1014001, state: { status } })];
  expect(inversionOf(object, path)).toBe(text);
});

function cascade(json: JsonMap) {
  const source = {
    id: 'c',
    kind: 'circuits',
    path: 'settings.circuits',
    field: 'rotation',
    toggleCaption: 'one',
    circuitClass: 7,
    orderPath: 'settings.order',
    actualOrderPath: 'dashboard.order',
  };
  const home = openTestObject(withSettings(source), { type: 0x2006001, ...json });
  const { object, notices } = home;
  const circuits = [3, 7, 8, 9].map((id) => new CloudObject({ id, type: id === 9 ? 0x2008001 : 0x2007001 }));
  object.relatedObjects = [object, ...circuits];
  const list = new CircuitList(object, controlsOf(object)[0] as CircuitsControl, notices);
  return { ...home, list };
}

const circuits = { 3: { rotation: true }, 7: { rotation: false }, note: 1 };
const children = [7, 3, 8, 9];

test.each<[JsonMap, JsonMap, number[]]>([
  [{}, { children }, [3, 7]],
  [{ order: [7, 3] }, { children }, [7, 3]],
  [{ order: [7.5, 'x'] }, { children, order: [7] }, [7, 3]],
  [{ circuits: parseCloudJson('{"7":{},"3":{}}') }, {}, [7, 3]],
])('circuits are sorted by the settings %j and the dashboard %j', (settings, dashboard, ids) => {
  const { list } = cascade({ settings: { circuits, ...settings }, dashboard });
  expect(list.ids).toEqual(ids);
});

test('a circuit is added with its flag off, removed as a whole, and sorted before those that are not shown', async () => {
  const { list, sent, finish } = cascade({ settings: { circuits, order: [3, 99, 7] }, dashboard: { children } });
  expect(list.candidates.map(({ id }) => id)).toEqual([8]);
  list.add(9);
  list.add(8);
  expect(list.ids).toEqual([3, 7, 8]);
  list.setFlag(8, true);
  list.remove(3);
  expect(list.ids).toEqual([7, 8]);
  list.arrange([8, 7]);
  await settled();
  finish(1);
  await settled();
  expect(sent.map(({ data }) => data)).toEqual([
    { settings: { circuits: { 8: { rotation: false } } } },
    { settings: { circuits: { 3: null, 8: { rotation: true } }, order: [8, 7, 3, 99] } },
  ]);
  expect(list.ids).toEqual([8, 7]);
});

test('the user is told why a circuit was not removed if the controller began to synchronise before he confirmed', async () => {
  const { list, object, sent, notices } = cascade({ settings: { circuits }, system_id: 1 });
  object.relatedObjects = [new CloudObject({ id: 1, type: 0x1001001, state: { status: 19 } })];
  list.remove(7);
  await settled();
  expect([sent, notices.current?.title]).toEqual([[], 'app.systemSyncing']);
});
