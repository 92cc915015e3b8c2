import { beforeEach, expect, test } from 'vitest';
import { setTexts } from '../../../core/texts/translate';
import { texts } from '../../../ui/navigation/testStage';
import { showTile } from './testTile';

beforeEach(() => setTexts('en', {}));

const [single, three] = [0x1018001, 0x1018002];
const dashboard = {
  phases: {
    a: { power: 1.2, voltage: 229.5, current: 5.25 },
    b: { power: 0.85, voltage: 231, current: 3.7 },
    c: { power: 1.55, voltage: 228.4, current: 6.8 },
  },
  total_power: 3.6,
  month_expense: 150,
};

test.each([
  [three, 2, ['3.60Total', '1.20Phase A', '0.85Phase B', '1.55Phase C']],
  [
    three,
    3,
    ['3.60kWTotal power', 'Phase APhase BPhase C', 'Power, kW', '1.200.851.55', 'Voltage, V', '229.5231.0228.4'],
  ],
  [three, 5, ['3.60kWTotal power']],
  [single, 2, ['1.20kW', '229.5V', '5.25A']],
  [single, 3, ['1.20kWPower', 'Power1.20kW', 'Voltage229.5V', 'Current5.25A']],
  [single, 5, ['1.20kWPower']],
  [single, 4, ['75%', '150.00kWhof 200 kWh']],
])('besides its reading, a meter %i with preset %i shows %j', async (type, preset, values) => {
  await showTile(type, preset, { dashboard, 'settings.notifications.monthly': { enabled: true, max: 200 } });
  expect(texts('[data-testid="tile.readings.area"]')).toEqual([['1234.50kWhReading', ...values].join('')]);
});
