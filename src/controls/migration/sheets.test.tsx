import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { httpStatusFailure } from '../../core/api/errors';
import type { JsonMap } from '../../core/json/json';
import { Migration } from '../../core/migration/migration';
import { press, step, texts } from '../../ui/navigation/testStage';
import MigrationChips from './MigrationChips';
import { offerMove } from './sheets';

test('shared access that another phone has moved cannot be declined by a second tap', async () => {
  const { navigator } = await openHome();
  let sharing = false;
  const accountRequest = async (path: string): Promise<JsonMap> => {
    if (path.endsWith('/systems')) return { systems: [{ id: 412 }], sharing };
    if (!path.endsWith('/decline')) return { content: [] };
    sharing = true;
    throw httpStatusFailure(400);
  };
  const migration = new Migration('sharing', { accountRequest }, { whenActive: async () => {} }, () => {});
  await migration.load();
  await step(() => void offerMove(navigator, migration));
  await press('migration.decline');
  for (let taps = 0; taps < 2; taps++) await press('migration.decline.confirm');
  expect(texts('[role=alert]')).toHaveLength(1);
});

test('a double tap on "Move" opens one offer, however long its code takes to load', async () => {
  const { navigator } = await openHome();
  const accountRequest = async (path: string): Promise<JsonMap> =>
    path.endsWith('/systems') ? { systems: [{ id: 412 }], projects: false } : { content: [] };
  const migration = new Migration('projects', { accountRequest }, { whenActive: async () => {} }, () => {});
  await migration.load();
  await step(() => void navigator.push(MigrationChips, { migration, id: 'projects' }));
  const button = document.querySelector<HTMLElement>('[data-testid="projects.migration"]')!;
  await step(() => {
    button.click();
    button.click();
  });
  const offers = () => texts('[data-testid="decision.page"]').length;
  await expect.poll(offers).toBeGreaterThan(0);
  expect(offers()).toBe(1);
});
