import { expect, test, vi } from 'vitest';
import type { App } from '../core/app';
import { openTestObject, withSettings } from '../core/catalog/binding/testObject';
import { setTexts } from '../core/texts/translate';
import { AppContext } from '../ui/appContext';
import { AppNavigator } from '../ui/navigation/navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import { draw, press, step } from '../ui/navigation/testStage';
import { nameControlOf, renameObject } from './renameObject';

setTexts('ru', {});

test('a name that is too long opens as it may be saved', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const config = withSettings({ id: 'name', kind: 'text', path: 'name', caption: 'one', command: 0 });
  const { object, sent } = openTestObject(config, { name: 'Насос'.repeat(8) });
  const navigator = new AppNavigator();
  await draw(
    <AppContext value={{} as App}>
      <NavigatorView navigator={navigator} />
    </AppContext>,
  );
  await step(() => void renameObject(navigator, object, nameControlOf(object)!));
  expect(document.querySelector('input')!.value).toBe('НасосНасосНасосН');
  await press('editor.save');
  expect(sent).toMatchObject([{ data: { name: 'НасосНасосНасосН' } }]);
});
