import { beforeAll, expect, test, vi } from 'vitest';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import type { JsonMap } from '../../core/json/json';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext, HubContext } from '../../ui/appContext';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorContext } from '../../ui/navigation/page';
import { draw, press, texts } from '../../ui/navigation/testStage';
import { BoilerFault } from './BoilerFault';
import { explainLostLink } from './boilerLink';
import { BoilerIcons, BoilerReadings } from './BoilerReadings';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const adapterOf = (json: JsonMap) => ({ record: parseObjectRecord({ cloud_type: 4, ...json }) }) as ObjectHolder;

async function show(json: JsonMap, isInProgramme?: boolean) {
  const opened: string[] = [];
  const platform = memoryPlatform({ openOutside: async (link) => opened.push(decodeURIComponent(link)) > 0 });
  const app = { platform, session: { account: { email: 'otto@home.test' } } } as unknown as App;
  const adapter = adapterOf(json);
  await draw(
    <AppContext value={app}>
      <HubContext value={{} as Hub}>
        <NavigatorContext value={{} as AppNavigator}>
          <BoilerReadings adapter={adapter} />
          <BoilerFault adapter={adapter} isInProgramme={isInProgramme} />
        </NavigatorContext>
      </HubContext>
    </AppContext>,
  );
  return opened;
}

const unknown = { status: 1, code: 'E47', details: 'Мы ещё не знаем эту ошибку' };
const send = '[data-testid="boiler.sendError"]';

test('placeholders for missing values are left out, and an error is shown as plain text', async () => {
  const state = { coolant_temperature: 45, pressure: 255, hot_water_supply_temperature: 32767, flame_mode: 62 };
  const error = { status: 1, code: 'E02', details: 'No gas.<br><b>Open</b> the valve', common: ['Twice today'] };
  await show({ state, error_description: error });
  expect(texts('b')).toEqual(['45.0', '62']);
  expect(texts('[data-testid="boiler.fault"] p')).toEqual([
    'Error: E02',
    'No gas.\n<b>Open</b> the valve',
    'Twice today',
  ]);
});

test('in the head of a programme, a tap on the error shows its details', async () => {
  await show({ error_description: { status: 1, code: 'E02', details: 'No gas.<br>Open the valve' } }, true);
  expect(texts('[data-testid="boiler.fault"] p')).toEqual([]);
  await press('boiler.fault.details');
  expect(texts('[data-testid="boiler.fault"] p')).toEqual(['No gas.\nOpen the valve']);
});

test('each value of the boiler stands above its own name', async () => {
  await show({
    state: {
      coolant_temperature: 61,
      pressure: 1.4,
      hot_water_supply_temperature: 48,
      hot_water_supply_expense: 7.5,
      flame_mode: 35,
    },
  });
  expect(texts('b').map((value, at) => `${value} ${texts('b + small')[at]}`)).toEqual([
    '61.0 Coolant',
    '1.4 Pressure',
    '48.0 DHW',
    '7.5 DHW flow',
    '35 Modulation',
  ]);
});

test('an unknown error is reported to support with login, boiler and code', async () => {
  const brands = { 3: { name: 'Norte', models: { 1: { name: 'Comfort 24' } } } };
  const config = { boiler_brand: 3, boiler_model_front: 1 };
  const opened = await show({
    system_info_dev: 0x70,
    error_description: unknown,
    allowed_boiler_models_front: brands,
    config,
  });
  await press('boiler.sendError');
  expect(opened[0]).toMatch(
    /text=Добрый день! Мой логин otto@home\.test\.\n {2}Мой котел Norte - Comfort 24\.\n {2}Адаптер .+ ошибку E47\. /,
  );
});

test.each([
  [0, false, 0],
  [1, false, 1],
  [0, true, 1],
])('without a boiler catalog, model %d (in a programme: %s) shows %d buttons', async (model, isInProgramme, count) => {
  const boiler = { allowed_boiler_models: { 1: 'Old' }, config: { boiler_model: model } };
  await show({ error_description: unknown, ...boiler }, isInProgramme);
  expect(document.querySelectorAll(send)).toHaveLength(count);
});

const [noBoiler, noAdapter] = ['No connection to the boiler', 'No connection to the adapter eBus'];

test.each([
  [1, 1, 5, [], 1],
  [0, 1, 5, [noBoiler], 0],
  [1, 0, 5, [noAdapter], 0],
  [1, 1, 255, [noAdapter], 0],
  [undefined, undefined, 5, [noBoiler, noAdapter], 1],
])('each lost link has its own message, and turns the flame off if it was reported: %j, %j, %j', async (...row) => {
  const [boiler, system, code, expected, lit] = row;
  const state = { flame: 1, link_to_boiler_from__pot_sta_flag: boiler, link_to_system: system };
  const adapter = adapterOf({ state, lk: { state: code } } as JsonMap);
  const sheet = vi.fn(async () => undefined);
  explainLostLink({ sheet } as unknown as AppNavigator, adapter);
  const told = sheet.mock.calls.map(([, help]: unknown[]) => (help as { title: string }).title);
  await draw(<BoilerIcons adapter={adapter} />);
  expect([told, document.querySelectorAll('[aria-label="The burner is on"]').length]).toEqual([expected, lit]);
});
