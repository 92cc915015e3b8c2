import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { step, texts } from '../../ui/navigation/testStage';
import { addTile } from './addTile';

test('a tile that is still being added closes the choice of its look, even if the user went back and chose it again', async () => {
  const { navigator, cloud, hub } = await openHome();
  await hub.dashboard.board.refresh();
  await step(() => void addTile(navigator));
  const click = async (id: string) => {
    const find = () => document.querySelector<HTMLElement>(`[data-testid^="${id}"]`);
    await expect.poll(find).not.toBe(null);
    await step(() => find()!.click());
  };
  let add = () => {};
  cloud.fail('POST widgets/one', { late: new Promise<void>((resolve) => (add = resolve)) });
  const bedroom = 'object.16826369.518.';
  for (const id of ['picker.category.device', bedroom, 'widget_preset.1', 'decision.back', bedroom]) await click(id);
  add();
  await expect.poll(() => texts('[data-testid="decision.page"]')).toEqual([]);
  expect(hub.dashboard.tiles.filter(({ objectId }) => objectId === 518)).toHaveLength(1);
});
