import { expect, test } from 'vitest';
import { openTestObject, withSettings } from '../../core/catalog/binding/testObject';
import { CloudObject } from '../../core/objects/cloudObject';
import { setTexts } from '../../core/texts/translate';
import { drawNavigator, press, step, type } from '../../ui/navigation/testStage';
import { nameControlOf, renameObject } from './renameObject';

setTexts('ru', {});

test('a name that is too long opens shortened, and the user is told if the new name can’t be saved any more', async () => {
  const config = withSettings({ id: 'name', kind: 'text', path: 'name', caption: 'one', command: 0 });
  const { object, sent, notices } = openTestObject(config, { name: 'Насос'.repeat(8), system_id: 1 });
  const navigator = await drawNavigator({});
  await step(() => void renameObject(navigator, object, nameControlOf(object)!));
  expect(document.querySelector('input')!.value).toBe('НасосНасосНасосН');
  await press('editor.save');
  expect(sent).toMatchObject([{ data: { name: 'НасосНасосНасосН' } }]);

  // The controller begins to synchronise while the user types.
  await step(() => void renameObject(navigator, object, nameControlOf(object)!));
  object.relatedObjects = [new CloudObject({ id: 1, type: 0x1001006, state: { status: 19 } })];
  await type(document.querySelector('input')!, 'Насос');
  await press('editor.save');
  expect([sent.length, notices.current?.tone]).toEqual([1, 'error']);
});

test('a name that the catalog does not allow can not be saved', async () => {
  const config = withSettings({ id: 'name', kind: 'text', path: 'name', caption: 'one', command: 0, minLength: 1 });
  const { object } = openTestObject(config, { name: 'Насос' });
  const navigator = await drawNavigator({});
  await step(() => void renameObject(navigator, object, nameControlOf(object)!));
  const save = document.querySelector<HTMLButtonElement>('[data-testid="editor.save"]')!;
  expect(save.disabled).toBe(false);
  await type(document.querySelector('input')!, '');
  expect(save.disabled).toBe(true);
});
