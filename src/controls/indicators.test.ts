import { expect, test } from 'vitest';
import { openTestObject } from '../core/catalog/binding/testObject';
import type { JsonMap } from '../core/json/json';
import { setTexts } from '../core/texts/translate';
import { objectIndicators } from './indicators';

const config = { indicators: ['wifi', 'gsm', 'cloud'] };
const bars = (level: number) => ({ state: 0, level: { bars: level } });

function shown(place: 'tile' | 'page', json: JsonMap, more: JsonMap = {}) {
  setTexts('en', {});
  const { object } = openTestObject({ ...config, ...more }, json);
  return objectIndicators(object, place).map(({ icon, text, isActive }) => [icon.replace('qci-', ''), text, isActive]);
}

test.each<[string, JsonMap, unknown[]]>([
  ['LoRa', { network: { lora: { level: { bars: 7 } } } }, [['radio-signal-4', 'LoRa: 3/3', true]]],
  ['no LoRa signal', { network: { lora: { level: { bars: 0 } } } }, [['radio-no-signal', 'LoRa: 0/3', false]]],
  [
    'both links',
    { network: { wifi: bars(3), gsm: { ...bars(2), state: 7 } } },
    [
      ['wifi-signal-3', 'global.wifi: 3/4', true],
      ['gsm-signal-2', 'global.gsm: 2/4', true],
    ],
  ],
  [
    'the only link allowed',
    { network: { wifi: bars(3), gsm: bars(2) }, settings: { link: { priority: 1 } } },
    [['gsm-signal-2', 'global.gsm: 2/4', true]],
  ],
  [
    'a link that is down',
    { network: { wifi: { ...bars(3), state: 1 } } },
    [['wifi-no-signal', 'global.wifi: 0/4', false]],
  ],
  [
    'an empty battery',
    { power: { batteries: { 1: { level: 0 } } } },
    [['battery-level-1', 'overview.batteryLevel: 0/4', false]],
  ],
  ['no battery with an invalid level', { power: { batteries: { 1: { level: 2.5 } } } }, []],
])('a tile shows %s', (_, json, signs) => {
  expect(shown('tile', json)).toEqual(signs);
});

test('a page also shows modes, roaming and the cloud', () => {
  const modes: JsonMap[] = [
    { path: ['dashboard.heating', 'dashboard.burner'], icon: 'heating', caption: 'one' },
    { path: 'dashboard.stage', icon: 'pump', caption: 'many', equals: 2 },
  ];
  const json = {
    network: { gsm: { ...bars(3), roaming: true }, lora: { level: { bars: 2 } } },
    dashboard: { burner: 1, stage: 1 },
  };
  const signs = [
    ['radiator', 'one in English: app.modeOn', true],
    ['pump', 'many in English: app.modeOff', false],
    ['radio-signal-2', 'LoRa: 2/3', true],
    ['gsm-roaming-3', 'global.gsm · R: 3/4', true],
    ['cloud-disconnected', 'states.7 in English', false],
  ];
  expect(shown('page', json, { modes })).toEqual(signs);
  expect(shown('page', json, { modes, value: {} })).toEqual(signs.slice(2));
});
