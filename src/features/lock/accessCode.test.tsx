import { expect, it } from 'vitest';
import texts from '../../../assets/translations/source/features.lock.json';
import { setTexts } from '../../core/texts/translate';
import { drawNavigator, press, step, texts as shown } from '../../ui/navigation/testStage';
import { Theme } from '../../ui/theme/theme';
import AccessCodePage from './AccessCodePage';
import SecurityPage from './SecurityPage';

it('takes the code from a keyboard, and announces the number of digits', async () => {
  setTexts('en', Object.fromEntries(Object.entries(texts).map(([key, { en }]) => [key, en])));
  const codes: string[] = [];
  const lock = { setCode: async (code: string) => void codes.push(code) };
  const navigator = await drawNavigator({ lock, theme: new Theme() });
  const closed = navigator.push(AccessCodePage, { purpose: 'set' });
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

it('asks for the old code before a change, also if another window has set it', async () => {
  const lock = { hasCode: false, load: async () => void (lock.hasCode = true), biometricKinds: async () => [] };
  const navigator = await drawNavigator({ lock, theme: new Theme() });
  void navigator.push(SecurityPage, {});
  await step(() => undefined);
  await press('security.code');
  expect(shown('[data-testid="passcode.forgotten"]')).toHaveLength(1);
});
