import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { press, step } from '../../ui/navigation/testStage';
import OldMainPage from './OldMainPage';

test('a double tap on "+" opens one page for a new project, however long its code takes to load', async () => {
  const { navigator } = await openHome({ email: 'otto@home.test', password: 'warm-house-2' });
  await step(() => void navigator.push(OldMainPage, { label: 'Home' }));
  await press('main.view.1');
  const addButton = document.querySelector<HTMLElement>('[data-testid="projects.add"]')!;
  const pageCount = navigator.entries.length;
  await step(() => {
    addButton.click();
    addButton.click();
  });
  await expect.poll(() => document.querySelector('[data-testid="project.name"]')).not.toBeNull();
  expect(navigator.entries.length - pageCount).toBe(1);
});
