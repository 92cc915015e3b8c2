import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, texts } from '../../../ui/navigation/testStage';
import { choose, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/pwmAdapter'),
    import('../../../ui/choices/OptionSheet'),
    import('../../../ui/fields/pickNumber'),
  ]);
});

const id = 4201;
const products = { 3: { name: 'Norte', products: { 1: { name: 'Heat pump' } } }, 5: { name: 'Volt' } };

async function open(more: JsonMap = {}) {
  const window = await openWindow((home) => {
    const config = { vendor: 3, product: 1, value: 45.7, enable: true };
    home.put(id, 1480, 'Heat pump', 3012, { allowed_products: products, config, ...more });
    return id;
  });
  window.newRequests();
  return window;
}

const rowText = (row: string) => texts(`[data-testid="${row}"] ~ *`).join();

test('a new brand is sent after "none", and the old one comes back if the cloud refuses it', async () => {
  const { newCommands, newRequests, cloud, noticeTitles } = await open();
  await choose('adapter.brand', 'Volt');
  await expect.poll(newCommands).toEqual([
    [id, { vendor_id: 0 }],
    [id, { vendor_id: 5 }],
  ]);
  expect([rowText('adapter.brand'), rowText('adapter.model')]).toEqual([
    expect.stringContaining('Volt'),
    expect.stringContaining('All models'),
  ]);
  cloud.fail('task/set_pwm_adapter', { error: 5000010034 });
  await choose('adapter.brand', 'Norte');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(rowText('adapter.brand')).toContain('Volt');

  // "None" has already replaced the old brand, which is therefore sent again. A model of the refused one isn't sent.
  newRequests();
  cloud.fail('task/set_pwm_adapter', { late: 100 });
  cloud.fail('task/set_pwm_adapter', { error: 5000010034 });
  await choose('adapter.brand', 'Norte');
  await choose('adapter.model', 'Heat pump');
  await expect.poll(() => noticeTitles).toHaveLength(2);
  expect([newRequests().at(-1)!.params.vendor_id, rowText('adapter.brand')]).toEqual([
    5,
    expect.stringContaining('Volt'),
  ]);
});

test('the model is sent as the id of a product, after a brand that is still on its way', async () => {
  const { newCommands, cloud } = await open({ 'config.vendor': 5, 'config.product': 0 });
  cloud.fail('task/set_pwm_adapter', { late: 100 });
  await choose('adapter.brand', 'Norte');
  await choose('adapter.model', 'Heat pump');
  await expect.poll(() => cloud.calls.at(-1)?.params.product_id).toBe(1);
  expect([newCommands(), rowText('adapter.model')]).toEqual([
    [
      [id, { vendor_id: 0 }],
      [id, { vendor_id: 3 }],
      [id, { product_id: 1 }],
    ],
    expect.stringContaining('Heat pump'),
  ]);
});

test('an adapter that a programme controls can neither be switched nor given another setpoint', async () => {
  const { newCommands } = await open();
  await press('adapter.setpoint');
  await press('editor.plus');
  await press('editor.done');
  expect(newCommands()).toEqual([[id, { value: 46 }]]);
  document.body.replaceChildren();

  const held = await open({ system_info_dev: 0x40, 'lk.control_locked': true, 'state.block_local_id': 201 });
  await press('adapter.setpoint');
  await press('adapter.enable');
  expect([document.querySelector('[data-testid="editor.done"]'), held.newCommands()]).toEqual([null, []]);
});
