import { expect, test, vi } from 'vitest';
import { onGrid, onMap, onPicture, readOldPlan } from '../../../core/projects/old/oldPlan';
import { OldProject } from '../../../core/projects/old/oldProject';
import { Queue } from '../../../core/settings/storing';
import { StaleAnswer } from '../../../core/turns';
import { OldDraft } from './oldDraft';

test('a project that was created before its settings were refused gets the latest settings', async () => {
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

test('nested projects keep their names when a project is saved, though the cloud stores them elsewhere', async () => {
  const json = {
    project_type: onGrid,
    project_data: { projects: { 7: { id: 7, x: 1, y: 2, width: 20, height: 20 } } },
  };
  const names = async () => new Map([[7, 'Barn']]);
  const projects = { get: async () => json, names, change: async () => {}, rename: async () => {} };
  const services = { oldCabinet: { projects }, foreground: { keepActive: () => () => {} } };
  const project = new OldProject(services as never, { id: 1, name: '' });
  await project.load();
  const draft = new OldDraft(services as never, '', project);
  draft.change({ name: 'House' });
  await draft.save();
  expect(project.plan).toMatchObject({ name: 'House', projects: [{ id: 7, name: 'Barn' }] });
});

test('when a plan becomes a map, the projects on it move into the part that the user has chosen', async () => {
  const json = { name: 'House', project_type: onPicture, project_data: { projects: { 7: { id: 7, x: 1, y: 2 } } } };
  const change = vi.fn(async (_id: number, _plan: object) => {});
  const projects = { get: async () => json, change, changeType: async () => {} };
  const project = { id: 1, plan: readOldPlan(json), saves: new Queue(), replacePlan: () => {} };
  const services = { oldCabinet: { projects }, foreground: { keepActive: () => () => {} } };
  const draft = new OldDraft(services as never, '', project as never);
  const save = async (centre: { lat: number; lng: number; zoom: number }) => {
    draft.change({ type: onMap, centre });
    await draft.save();
    const [, plan] = change.mock.lastCall!;
    return (plan as { project_data: { elements: { lat: number; lng: number }[] } }).project_data.elements[0]!;
  };
  expect(await save({ lat: 0, lng: 0, zoom: 1 })).toMatchObject({ lat: 0, lng: 0 });
  const { lat, lng } = await save({ lat: 55.75, lng: 37.62, zoom: 14 });
  expect(Math.hypot(lat - 55.75, lng - 37.62)).toBeLessThan(0.01);
});

test('a picture that is still uploading is replaced by the next one, and the other changes are saved', async () => {
  const json = { project_type: onPicture, name: 'House', project_data: {} };
  const change = vi.fn(async (_id: number, _plan: object) => {});
  const projects = { get: async () => json, change, rename: async () => {} };
  const uploadImage = (file: File, signal: AbortSignal) =>
    new Promise((resolve, reject) => {
      if (file.name === 'new') resolve({ path_with_file: file.name });
      else signal.addEventListener('abort', () => reject(new StaleAnswer()));
    });
  const services = { oldCabinet: { projects, uploadImage }, foreground: { keepActive: () => () => {} } };
  const project = { id: 1, plan: readOldPlan(json), projects: [], saves: new Queue(), replacePlan: () => {} };
  const uploads = new Map<number, AbortController>();
  const save = async (picture: string) => {
    const draft = new OldDraft(services as never, '', project as never, uploads);
    draft.change({ name: `House, ${picture}` });
    draft.setPicture(new File([], picture));
    await draft.save();
    return draft.error;
  };
  expect(await Promise.all([save('old'), save('new')])).toEqual([undefined, undefined]);
  const saved = change.mock.calls.map(([, plan]) => plan);
  expect(saved).toHaveLength(2);
  expect(saved).toContainEqual(
    expect.objectContaining({
      name: 'House, old',
      project_data: expect.objectContaining({ img: { src: null, id: null } }),
    }),
  );
});

test('the old picture stays if the answer to the upload of a new one doesn’t name it', async () => {
  const json = { name: 'House', project_type: onPicture, project_data: { img: { src: 'old.svg', id: 1 } } };
  const change = vi.fn(async () => {});
  const oldCabinet = { projects: { get: async () => json, change }, uploadImage: async () => ({ success: true }) };
  const project = { id: 1, plan: readOldPlan(json), saves: new Queue(), replacePlan: () => {} };
  const draft = new OldDraft({ oldCabinet, foreground: { keepActive: () => () => {} } } as never, '', project as never);
  draft.setPicture(new File([], 'new'));
  expect([await draft.save(), draft.error, change.mock.calls]).toEqual([undefined, expect.any(String), []]);
});
