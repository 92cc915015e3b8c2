/*
 * Checks how devices are read from an object's dashboard, and when they still count as loading.
 * The first table goes through listed, which builds an object with three related devices and
 * reduces the result to ids and details. The second sets the loading state directly on an object.
 */
import { beforeAll, expect, test } from 'vitest';
import { openTestObject } from '../../../../core/catalog/binding/testObject';
import type { JsonMap } from '../../../../core/json/json';
import { parseCloudJson } from '../../../../core/json/order';
import { CloudObject } from '../../../../core/objects/cloudObject';
import { setTexts } from '../../../../core/texts/translate';
import { areChildrenLoading, connectedDevices } from './connectedDevices';

// With no texts loaded, the expected details contain text keys such as states.connected.
beforeAll(() => setTexts('en', {}));

/** The children are 7 and 12; 9 belongs to another object. */
function listed(dashboard: JsonMap) {
  const { object } = openTestObject({}, { dashboard });
  const device = (id: number, parent_id: number) => new CloudObject({ id, parent_id, type: 0x1018001 });
  // Device 9 can be found by its id, but its parent is 3, so it must not appear among the
  // children.
  object.relatedObjects = [object, device(7, object.id), device(12, object.id), device(9, 3)];
  return connectedDevices(object).map((group) => group.map(({ device: { id }, details }) => [id, details]));
}

// Id 99 has no object and is dropped. A dbm of -80 gives (-80 + 110) / 40 = 0.75, so 75 %, while
// -156 falls below the scale and is held at 0 %. The map in the cloud's order needs its own
// parser, since a plain object would list the key 7 before 12.
test.each<[string, JsonMap, unknown]>([
  [
    'a list of ids and of devices with their signal',
    { children: [7, { id: 12, online: true, dbm: -80 }, 99] },
    [
      [
        [7, ''],
        [12, 'states.connected  ·  -80 units.dbm · 75 %'],
      ],
    ],
  ],
  ['a map by id', { connections: { 12: { rssi: 3 } } }, [[[12, 'rssi: 3']]]],
  [
    "a map in the cloud's order",
    { connections: parseCloudJson('{"12": {}, "7": {}}') },
    [
      [
        [12, ''],
        [7, ''],
      ],
    ],
  ],
  [
    'a value that means no signal',
    { connections: { 7: { dbm: -157 }, 12: { dbm: -156 } } },
    [
      [
        [7, ''],
        [12, '-156 units.dbm · 0 %'],
      ],
    ],
  ],
  ['both, as separate groups', { children: [7], connections: { 9: {} } }, [[[7, '']], [[9, '']]]],
  ['an empty list, which replaces the children', { children: [] }, []],
  [
    'the children of the object, if there is no list',
    {},
    [
      [
        [7, ''],
        [12, ''],
      ],
    ],
  ],
])('reads %s', (_, dashboard, devices) => {
  expect(listed(dashboard)).toEqual(devices);
});

// Until the settings are loaded, the answer is true even without children. In the last two rows id
// 1 is the object itself and 0 is not waited for, so 3 alone decides: it counts as loading until
// it is marked absent.
test.each<[settings: boolean, children: number[], absent: number[], expected: boolean]>([
  [false, [], [], true],
  [true, [], [], false],
  [true, [0, 1, 3], [], true],
  [true, [0, 1, 3], [3], false],
])(
  'with settings: %s, children %j, of which %j are absent, devices are loading: %s',
  (settings, children, absent, expected) => {
    const object = new CloudObject({ id: 1, type: 0x1001006, dashboard: { children } });
    object.areSettingsLoaded = settings;
    object.setAbsent(absent);
    expect(areChildrenLoading(object)).toBe(expected);
  },
);
