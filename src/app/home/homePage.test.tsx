import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { step, texts } from '../../ui/navigation/testStage';
import HomePage from './HomePage';

test('a double tap on "Attention" opens one list, however long its code takes to load', async () => {
  const { navigator } = await openHome();
  await step(() => void navigator.push(HomePage, { tab: 'more' }));
  const button = () => document.querySelector<HTMLElement>('[data-testid="tabs.attention"]');
  await expect.poll(button).not.toBeNull();
  await step(() => {
    button()!.click();
    button()!.click();
  });
  const lists = () => texts('[data-testid="decision.page"]').length;
  await expect.poll(lists).toBeGreaterThan(0);
  expect(lists()).toBe(1);
});

test('"Back" pressed twice asks once whether to leave the app', async () => {
  const { navigator } = await openHome();
  await step(() => void navigator.push(HomePage, { tab: 'more' }));
  await step(() => {
    navigator.back();
    navigator.back();
  });
  const questions = () => texts('[data-testid="close"]').length;
  await expect.poll(questions).toBeGreaterThan(0);
  expect(questions()).toBe(1);
});
