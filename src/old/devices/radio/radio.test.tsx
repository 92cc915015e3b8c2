import { beforeAll, expect, test } from 'vitest';
import { linkTo } from '../../../../cloud/oldHome';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { AppContext } from '../../../ui/appContext';
import { draw, press, texts } from '../../../ui/navigation/testStage';
import { RadioTile } from '../../home/tiles/RadioTile';
import { isOn, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([import('../ObjectWindow'), import('../kinds/loraAdapter')]);
});

const adapter = 4001;
const valve = 4002;

const openAdapter = () =>
  openWindow((home) => {
    home.put(valve, 6948, 'Valve', 3012, { addr: '32', percent_level: 0, signal_level: -97, ident: 'A1B2' });
    home.put(adapter, 9, 'Radio', 3012, { 'config.radio_network': true, 'lk.devices': [linkTo(valve), 'nonsense'] });
    return adapter;
  });

test('an adapter lists the devices in its range until they are removed', async () => {
  const { cloud, home } = await openAdapter();
  const rows = () => texts(`[data-testid="radio.${valve}"] ~ *`).join();
  expect(rows()).toContain('Connection: L32 · 0 % / -97 dB · S/N: A1B2');
  cloud.fail('objects/delete_objects', { error: 5000010034 });
  await press(`radio.${valve}.remove`);
  await press('record.remove.confirm');
  await expect.poll(() => texts('[role=alert]').join()).toContain('5000010034');
  home.set(adapter, 'lk.devices', []);
  await press('record.remove.confirm');

  await expect.poll(() => texts(`[data-testid="radio.${valve}"]`)).toEqual([]);
});

test('the radio network is switched in the window and on the tile', async () => {
  const { app, newRequests, holder } = await openAdapter();
  newRequests();
  await press('adapter.network');
  await draw(
    <AppContext value={app}>
      <RadioTile holder={holder} />
    </AppContext>,
  );
  await press(`radio.${adapter}.network`);
  const orders = newRequests().filter(({ path }) => path.endsWith('set_lora_adapter'));
  expect(orders.map(({ params }) => params.radio_network)).toEqual([false, true]);
  expect(isOn('adapter.network')).toBe(true);
});
