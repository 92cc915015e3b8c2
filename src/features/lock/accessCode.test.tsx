import { expect, it } from 'vitest';
import texts from '../../../assets/translations/source/features.lock.json';
import type { App } from '../../core/app';
import { setTexts } from '../../core/texts/translate';
import { AppContext } from '../../ui/appContext';
import { drawNavigator, step, texts as shown } from '../../ui/navigation/testStage';
import { Theme } from '../../ui/theme/theme';
import AccessCodePage from './AccessCodePage';

it('takes the code from a keyboard, and tells how far it is', async () => {
  setTexts('en', Object.fromEntries(Object.entries(texts).map(([key, { en }]) => [key, en])));
  const codes: string[] = [];
  const lock = { setCode: async (code: string) => void codes.push(code) };
  const app = { lock, theme: new Theme() } as unknown as App;
  const navigator = await drawNavigator();
  const Page = ({ close }: { close: () => void }) => (
    <AppContext value={app}>
      <AccessCodePage purpose="set" close={close} />
    </AppContext>
  );
  const closed = navigator.push(Page, {});
  await step(() => undefined);
  const type = (keys: string[]) =>
    step(() =>
      keys.forEach((key) => document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))),
    );
  await type(['1', '2', '5', 'Backspace']);
  expect(shown('[aria-live]')).toContain('2 of 4 digits');
  await type(['3', '4', '1', '2', '3', '4']);
  await closed;
  expect(codes).toEqual(['1234']);
});
