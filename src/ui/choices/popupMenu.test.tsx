import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { expect, it } from 'vitest';
import { drawNavigator, press, step, texts } from '../navigation/testStage';
import { PopupMenu } from './PopupMenu';

function Page() {
  return <PopupMenu button={{ label: 'More' }} label="More" groups={[[{ id: 'a', label: 'Rename', onPress() {} }]]} />;
}

it('"Back" closes the menu, but not the page', async () => {
  const navigator = await drawNavigator();
  await step(() => navigator.push(Page, {}));
  await press('More');
  await expect.poll(() => texts('[role=menuitem]')).toEqual(['Rename']);
  await step(() => navigator.back());
  expect(texts('[role=menuitem]')).toEqual([]);
  expect(navigator.entries).toHaveLength(1);
  await step(() => navigator.back());
  expect(navigator.entries).toHaveLength(0);
});

it('returns the focus to its button, which is announced as a menu button from the start', async () => {
  const navigator = await drawNavigator();
  await step(() => navigator.push(Page, {}));
  const button = () => document.querySelector<HTMLElement>('[aria-haspopup]')!;
  expect(button().textContent).toBe('More');
  button().focus();
  await press('More');
  await expect.poll(() => texts('[role=menuitem]')).toEqual(['Rename']);
  const escape = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true });
  await step(() => document.activeElement!.dispatchEvent(escape));
  await expect.poll(() => document.activeElement).toBe(button());
  // The menu stays closed when its page is uncovered.
  await step(() => navigator.push(() => <h1>Above</h1>, {}));
  await step(() => navigator.back());
  expect(texts('[role=menuitem]')).toEqual([]);
});

it('an entry that loads more entries keeps the menu open', async () => {
  const Growing = observer(function Growing({ names }: { names: string[] }) {
    const entries = names.map((name) => ({ id: name, label: name, onPress() {} }));
    const more = { id: 'more', label: 'Load more', staysOpen: true, onPress: () => names.push('Cellar') };
    return <PopupMenu button={{ label: 'Tables' }} label="Tables" groups={[[...entries, more]]} />;
  });
  const navigator = await drawNavigator();
  await step(() => navigator.push(Growing, { names: observable(['House']) }));
  await press('Tables');
  await expect.poll(() => texts('[role=menuitem]')).toEqual(['House', 'Load more']);
  const choose = (id: string) => step(() => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)!.click());
  await choose('more');
  expect(texts('[role=menuitem]')).toEqual(['House', 'Cellar', 'Load more']);
  await choose('House');
  expect(texts('[role=menuitem]')).toEqual([]);
});
