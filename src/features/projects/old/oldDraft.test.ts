import { expect, test, vi } from 'vitest';
import { onGrid } from '../../../core/projects/oldPlan';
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
