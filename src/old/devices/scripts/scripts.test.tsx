import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/scripts'),
    import('./ScriptPage'),
    import('./RulePage'),
  ]);
});

const reference = 0x1000007;
const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);

test('a reference opens its scripts, whose rules send custom commands to Modbus devices', async () => {
  const { newRequests, noticeTitles } = await openWindow((home) => {
    home.put(8, 32710, 'Pump', 3012);
    home.put(4102, 28502, 'Scenes', 3012, {
      local_id: 0x5000007,
      'config.scripts': { 12: { title: 'Evening', rules: { 34: { device: 8, action: 'a1' } } } },
    });
    home.put(4101, 28501, 'Scenes', 3012, { local_id: reference });
    return 4101;
  });
  await press('script.12');
  await expect.poll(() => find('rule.34')?.parentElement?.textContent).toContain('Pump');
  await press('rule.34');
  await expect.poll(() => find('rule.command')).not.toBeNull();
  const field = document.querySelector<HTMLInputElement>('[placeholder="Command to the device"]')!;
  expect(field.value).toBe('A1 ');
  newRequests();
  await step(() => field.focus());
  await type(field, 'A1 B2c3');
  await step(() => field.blur());
  await press('rule.run');
  await expect.poll(() => noticeTitles).toEqual(['Command sent']);
  const changes = newRequests().map(({ params }) => {
    const [{ command }] = Object.values(params.commands_to_system as JsonMap)[0] as [{ command: { json: JsonMap } }];
    return command.json.value ?? command.json.argument;
  });
  expect(changes).toEqual(['"A1B2C3"', '{"script":"12","rule":"34"}']);

  await press('nav.back');
  await press('script.remove');
  await press('Remove');
  await expect.poll(() => [find('script.12'), texts('h1').includes('Evening')]).toEqual([null, false]);
});

test('the second tap of a double tap that adds a rule can’t reach the new rule, which appears there', async () => {
  const { navigator } = await openWindow((home) => {
    home.put(4102, 28502, 'Scenes', 3012, { 'config.scripts': { 12: { title: 'Evening', rules: {} } } });
    return 4102;
  });
  await press('script.12');
  await expect.poll(() => find('script.addRule')).not.toBeNull();
  const { contentChanges } = navigator;
  await press('script.addRule');
  expect([texts('[data-testid^="rule."]').length, navigator.contentChanges]).toEqual([1, contentChanges + 1]);
});
