import { expect, test, vi } from 'vitest';
import { onGrid, readOldPlan } from '../../../core/projects/oldPlan';
import { OldDraft } from './oldDraft';

test('a project that was made before its settings were refused gets what is written since', async () => {
  const set = vi.fn(async () => 34);
  const change = vi.fn(async (_id: number, _plan: object) => {}).mockRejectedValueOnce(new Error('refused'));
  const foreground = { keepActive: () => () => {} };
  const draft = new OldDraft({ oldCabinet: { projects: { set, change } }, foreground } as never, 'New project');
  draft.change({ type: onGrid, showsNames: true });
  expect(await draft.save()).toBeUndefined();
  draft.change({ name: 'Barn', showsNames: false });
  expect(await draft.save()).toEqual({ id: 34, name: 'Barn' });
  expect([set.mock.calls.length, change.mock.lastCall]).toMatchObject([1, [34, { name: 'Barn' }]]);
});

test('other projects on a saved one keep their names, which the cloud tells elsewhere', async () => {
  const json = {
    project_type: onGrid,
    project_data: { projects: { 7: { id: 7, x: 1, y: 2, width: 20, height: 20 } } },
  };
  const plan = readOldPlan(json);
  const project = { id: 1, plan, projects: [{ ...plan.projects[0], name: 'Barn' }], take: vi.fn() };
  const projects = { get: async () => json, change: async () => {}, rename: async () => {} };
  const foreground = { keepActive: () => () => {} };
  const draft = new OldDraft({ oldCabinet: { projects }, foreground } as never, '', project as never);
  draft.change({ name: 'House' });
  await draft.save();
  expect(project.take.mock.lastCall).toMatchObject([{ name: 'House', projects: [{ id: 7, name: 'Barn' }] }]);
});
