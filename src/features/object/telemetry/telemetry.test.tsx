import { beforeAll, expect, test } from 'vitest';
import { openHome } from '../../../../tests/home';
import { press, step, texts } from '../../../ui/navigation/testStage';
import ObjectPage from '../ObjectPage';

beforeAll(() => import('../contents/telemetry'));

async function openObject(props: Parameters<typeof ObjectPage>[0]) {
  const home = await openHome();
  await step(() => void home.navigator.push(ObjectPage, props));
  const asked = (what: string) =>
    home.cloud.calls.filter(({ path }) => path.endsWith(what)).map(({ params }) => params);
  return { ...home, asked };
}

test('an object shows its events, and loads its measurements only once they are selected', async () => {
  const { cloud, asked } = await openObject({ id: 33, kind: 1, tab: 'journal' });
  await expect.poll(() => texts('[data-testid^="journal.record."]').length).toBeGreaterThan(0);
  expect(asked('telemetry')).toEqual([]);
  await press('object.feed.telemetry');
  await expect
    .poll(() => texts('[data-testid="telemetry.list"] b'))
    .toContainEqual(expect.stringMatching(/^\d\d\.\d °C$/));

  await press('telemetry.lines');
  await press('telemetry.line.1');
  await press('telemetry.lines.apply');
  await expect.poll(() => asked('telemetry').at(-1)).toMatchObject({ line_index: '1' });
  await expect.poll(() => texts('[data-testid="telemetry.list"] b')).toContain('Normal');
  expect(asked('journal')).toHaveLength(1);

  cloud.fail('telemetry', { status: 500 });
  await press('telemetry.order');
  await expect.poll(() => texts('[role=alert]').join()).toContain('Retry');
  await press('telemetry.retry');
  await expect.poll(() => asked('telemetry').at(-1)).toMatchObject({ line_index: '1', order: 'asc' });
  await expect.poll(() => texts('[data-testid="telemetry.list"] b').length).toBeGreaterThan(1);
});
