import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { controlDeviceOf, parseObjectRecord } from '../../../core/model/old/records/parse';
import { setTexts } from '../../../core/texts/translate';
import { statusFacts } from './statusFacts';

// Without translations, each text is shown as its key.
beforeAll(() => setTexts('ru', {}));

const relay = (val: number) => ({ id: 7, cloud_type: 7041, state: { state: { val } } });
const boiler = (link: number, pza = 0) => ({
  id: 8,
  cloud_type: 3,
  config: { pza },
  state: { channel_1: 1, link_to_boiler_from__pot_sta_flag: link },
});
const measures = (val: number) => ({ state: { value: { val } } });
const sensors = { sensor_temperature: measures(21.5), sensor_environment: measures(-3) };
const inverted = { flags: { inversion_of_control: 1 } };

const [now, target] = ['21.5° Сейчас current', '22.0° Цель'];

test.each<[string, JsonMap, facts: string[], isEmergency?: boolean]>([
  ['no heater', sensors, ['21.5° Сейчас off', 'flame off', `${target} off`]],
  ['a relay that is on', { ...sensors, boil_device: relay(31) }, [now, 'flame on', target]],
  ['an inverted relay that is on', { ...sensors, ...inverted, boil_device: relay(31) }, [now, 'flame off', target]],
  ['a lost relay', { ...sensors, boil_device: relay(255) }, [now, 'flame off', target]],
  ['a boiler', { ...sensors, boil_device: boiler(1) }, [now, 'flame on', target]],
  [
    'a boiler by the weather',
    { ...sensors, boil_device: boiler(1, 1) },
    ['-3.0° На улице current', 'flame on', target],
  ],
  ['a boiler out of reach', { ...sensors, boil_device: boiler(0) }, [now, 'alarm alarm', target]],
  ['a silent adapter', { ...sensors, boil_device: { ...boiler(1), lk: { state: 255 } } }, [now, 'alarm alarm', target]],
  [
    'no reading',
    { sensor_temperature: measures(32767), boil_device: relay(30) },
    ['No t° Сейчас alarm', 'flame off', target],
    true,
  ],
])('an older programme with %s', (_, config, expected, isEmergency = false) => {
  const programme = parseObjectRecord({ cloud_type: 32770, config: { pau_therm_value: 22, ...config } });
  const { facts, emergency } = statusFacts(programme, controlDeviceOf(programme));
  const shown = facts.map(({ icon, value, label, tone = '' }) =>
    `${icon ? /(\w+)\.svg/.exec(icon)![1] : `${value} ${label}`} ${tone}`.trim(),
  );
  expect([shown, !!emergency]).toEqual([expected, isEmergency]);
});

test('a circuit shows its target, the reason for it, and its error', () => {
  const state = { value: 45, aim_type: 1, setpoint_description: 5, error: 51, status: { heating: true } };
  const { facts, emergency } = statusFacts(parseObjectRecord({ cloud_type: 32778, state }), undefined);
  expect(facts.map(({ value, label, help }) => [value, label, help?.text])).toEqual([
    [undefined, 'идет нагрев', undefined],
    ['45.0°', 'Цель в теплоносителе', 'Уставка является нижним ограничением теплоносителя'],
    ['--', 'Сейчас в теплоносителе', undefined],
  ]);
  expect(emergency?.text).toBe('Нет данных от термостата');
});
