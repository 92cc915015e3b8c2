import { expect, it, vi } from 'vitest';
import { drawNavigator, press, step, texts } from '../navigation/testStage';
import { PopupMenu } from './PopupMenu';

function Page() {
  return <PopupMenu button={{ label: 'More' }} label="More" groups={[[{ id: 'a', label: 'Rename', onPress() {} }]]} />;
}

it('"Back" closes the menu and leaves the page', async () => {
  const navigator = await drawNavigator();
  await step(() => navigator.push(Page, {}));
  await press('More');
  await vi.waitFor(() => expect(texts('[role=menuitem]')).toEqual(['Rename']), 5000);
  await step(() => navigator.back());
  expect(texts('[role=menuitem]')).toEqual([]);
  expect(navigator.entries).toHaveLength(1);
  await step(() => navigator.back());
  expect(navigator.entries).toHaveLength(0);
});
