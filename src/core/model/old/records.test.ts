import { afterEach, expect, test } from 'vitest';
import texts from '../../../../assets/translations/source/core.model.old.json';
import { hasIcon } from '../../../../tests/hasIcon';
import type { JsonMap } from '../../json/json';
import { parseCloudJson } from '../../json/order';
import { setTexts } from '../../texts/translate';
import { circuitIcon, isKind, kindName, kinds, objectIcon } from './kinds';
import { type BoilerAdapterRecord, DeviceRecord, MeasuringBlockRecord } from './records/devices';
import { namedRecord } from './records/objectRecord';
import { controlDeviceOf, linkedRecords, parseObjectRecord, pumpDeviceOf, roomSensorOf } from './records/parse';
import type {
  HeatingProgrammeRecord,
  NotificationProgrammeRecord,
  ScriptReferenceRecord,
  ScriptsProgrammeRecord,
} from './records/programmes';
import { SystemRecord } from './records/systems';

afterEach(() => setTexts('ru', {}));

/** Parses a record, typed as the class that the test expects. */
const read = <T>(json: JsonMap | string) =>
  parseObjectRecord((typeof json === 'string' ? parseCloudJson(json) : json) as JsonMap) as T;

test.each([
  [{ cloud_type: '32704' }, 'GsmModuleRecord', 'gsmModule'],
  [{ cloud_type: 14724 }, 'ObjectRecord', undefined],
  [{ cloud_type: 14727 }, 'SystemRecord', 'system14726'],
  [{ cloud_type: null, info: { type: { type: 14720 } }, system_ident: '000000000VK4' }, 'SystemRecord', 'system14720'],
  [{ type: 14719, system_ident: '000000000VK4' }, 'SystemRecord', 'system14725'],
  [{ type: 14720, system_ident: '0000000000VK4' }, 'SystemRecord', 'system'],
  [{ cloud_type: 385, info: { type: { type: 1889 } } }, 'AnalogSensorRecord', 'analogSensor'],
  [{ type: 385 }, 'DeviceRecord', 'device'],
  [{ cloud_type: 738 }, 'DiscreteSensorRecord', 'discreteSensor'],
  [{ cloud_type: 32779 }, 'HeatingProgrammeRecord', 'circuit'],
  [{ cloud_type: 32773 }, 'WifiRecord', 'link'],
  [{ type: 'gsm' }, 'GsmLinkRecord', 'gsmLink'],
  [{ name: 'Каскад' }, 'ObjectRecord', undefined],
] as const)('%j is read by %s', (json, record, kind) => {
  const object = parseObjectRecord(json as JsonMap);
  expect(object.constructor.name).toBe(record);
  expect(!kind || isKind(object, kind)).toBe(true);
});

test('every kind has its names and its icon', () => {
  const objects = [0, 254, ...kinds.keys()].map((code) => namedRecord('', code));
  const keys = [...kinds.values()].flatMap(({ name, short = name }) => [name, short]);
  expect(keys.filter((key) => !Object.hasOwn(texts, key))).toEqual([]);
  const icons = objects.flatMap((object) => [objectIcon(object) ?? 'close', circuitIcon(object)]);
  expect(icons.filter((icon) => !hasIcon(icon))).toEqual([]);
});

test.each([
  [{ type: 1889 }, 'assets/icons/equp/icon_equip_1889.svg'],
  [{ cloud_type: 14719, system_ident: '000000000VR0' }, 'assets/icons/devices.svg'],
])('%j has the icon of its own code', (json, icon) => {
  expect(objectIcon(parseObjectRecord(json))).toBe(icon);
});

test('a change of the language renames the circuits', () => {
  const circuit = namedRecord('', 32781);
  setTexts('en', { 'DHW boiler circuit': 'Tank' });
  expect(kindName(circuit)).toBe('Tank');
  setTexts('ru', { 'DHW boiler circuit': 'Бойлер' });
  expect(kindName(circuit)).toBe('Бойлер');
});

test('reads a name from either of two keys', () => {
  const names = [
    { config: { name: 'A' }, name: 'B' },
    { config: { name: null }, name: 'B' },
    { config: null, name: 'B' },
    {},
  ];
  expect(names.map((json) => parseObjectRecord(json as JsonMap).name)).toEqual(['A', 'B', '', '']);
});

test('a device is connected unless its controller says otherwise', () => {
  const states: JsonMap[] = [
    { state: { state: { val: 255 } } },
    { state: { state: { code: 3 } } },
    { lk: { state: 255 } },
  ];
  const devices = states.map((json) => new DeviceRecord(json));
  expect(devices.map(({ stateCode, isConnected }) => [stateCode, isConnected])).toEqual([
    [255, false],
    [3, true],
    [255, true],
  ]);
});

test('reads the rest of a record despite unreadable elements', () => {
  const boiler = read<BoilerAdapterRecord>({
    cloud_type: 4,
    allowed_boiler_models: { 7: 'One', x: 'Two', 9: null },
    state: { pressure: 255, coolant_temperature: 255 },
  });
  expect([...boiler.allowedModels]).toEqual([[7, 'One']]);
  expect([boiler.pressure, boiler.coolantTemperature]).toEqual([undefined, 255]);

  const heating = read<HeatingProgrammeRecord>({ cloud_type: 32770, config: { pau_therm_time: [1, 'x', '2', null] } });
  expect(heating.weekSchedule).toEqual([1, 0, 2, 0]);
  expect(linkedRecords(read({ config: { sensors: [5, { cloud_type: 385 }] } }), 'config', 'sensors')).toHaveLength(1);
});

test('a programme can control something that is not a device', () => {
  const programme = read<HeatingProgrammeRecord>({
    config: { boil_device: 254, pump_device: { id: 7, cloud_type: 7041 } },
  });
  expect(controlDeviceOf(programme)?.name).toBe('Управление не требуется');
  expect(pumpDeviceOf(programme)?.id).toBe(7);
  expect(controlDeviceOf(read({ config: { boil_device: 253 } }))).toBeUndefined();
  const adapter: JsonMap = { config: { room_temperature: 254, room_temperature_device: { name: 'Hall' } } };
  expect(roomSensorOf(read(adapter))?.name).toBe('Встроенный датчик котла');
});

test('keeps the cloud’s order of users and scripts', () => {
  const { phoneUsers, aliveReportTime } = read<NotificationProgrammeRecord>(
    '{"cloud_type":32768,"config":{"cfg_atime":[9,null],"usr_tel":{"3":{"name":"Ann"},"0":{"phone_number":"1"},"x":{}}}}',
  );
  expect(phoneUsers.map(({ slot, name }) => [slot, name])).toEqual([
    [3, 'Ann'],
    [0, '--no_name--'],
  ]);
  expect(aliveReportTime).toEqual([9, undefined]);

  const scripts = (active: string) =>
    read<ScriptsProgrammeRecord>(
      `{"cloud_type":28502,"state":{"active":"${active}"},"config":{"scripts":{"9":{"rules":{"1":{"device":4}}},"2":{}}}}`,
    );
  expect(scripts('2').scripts).toMatchObject([
    { id: '9', rules: [{ id: '1', device: 4 }] },
    { id: '2', rules: [] },
  ]);
  expect([scripts('2').activeScriptIndex, scripts('5').activeScriptIndex]).toEqual([1, -1]);
  expect(read<ScriptReferenceRecord>({ cloud_type: 28501, local_id: 0x1000007 }).targetLocalId).toBe(0x5000007);
});

test('takes the last Wi-Fi and the last GSM link of a controller', () => {
  const wifi = (level: number, use: string) => ({
    type: 'wifi',
    use_inet: use,
    level,
    config: { cfg_wifi_ssid: `n${level}` },
  });
  const system = new SystemRecord({
    system_connection: [
      wifi(1, 'connect'),
      { type: 'lora' },
      { type: 'gsm', info_bal: '', info: { info_bal: '9' } },
      wifi(2, 'not_use'),
    ],
    wifi_state: { lk_channel_status: 0 },
  });
  expect(system.links).toMatchObject([{ balance: '9' }, { network: 'n2' }]);
  expect(system.connectionBy('wifi')).toEqual({ isOnline: true, isInUse: false, level: 2 });
  const other = new SystemRecord({ gsm_state: { signal_level: 3 } });
  expect(other.connectionBy('gsm')).toEqual({ isOnline: false, level: 3 });
  expect(other.connectionBy('wifi').isOnline).toBeUndefined();
  const cut = { wifi_state: { lk_channel_status: 1 }, connection: [wifi(1, 'disconnect')] };
  expect(new SystemRecord(cut).connectionBy('wifi').isOnline).toBe(false);
});

test.each([
  [0, []],
  [1, ['gsm']],
  [2, ['wifi']],
  [3, ['wifi', 'gsm']],
  [4, ['wifi', 'gsm']],
  [5, ['wifi', 'gsm']],
])('in cloud mode %i a controller may use %j', (mode, links) => {
  const system = new SystemRecord({ config: { cfg_lk: mode } });
  expect((['wifi', 'gsm'] as const).filter((link) => system.mayUse(link))).toEqual(links);
});

test('a measuring block knows the range of its input', () => {
  const range = (type: number) => new MeasuringBlockRecord({ info: { type: { system_type: type } } }).inputRange;
  expect([range(2010), range(9999)]).toEqual([
    [250, 1820],
    [-50, 100],
  ]);
});
