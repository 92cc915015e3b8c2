import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { ServerFailure } from '../../core/api/errors';
import { Foreground } from '../../core/api/foreground';
import type { JsonMap } from '../../core/json/json';
import { startLists } from '../../core/lists/testLists';
import type { ProjectBoard } from '../../core/projects/projectBoard';
import { Projects } from '../../core/projects/projects';
import { versions } from '../../core/realtime/testStreams';
import { Queue } from '../../core/settings/storing';
import { OpenProject } from './openProject';
import { ProjectDraft } from './projectDraft';

function start(json?: JsonMap) {
  const projects = {
    createProject: vi.fn<Projects['createProject']>().mockResolvedValue(7),
    uploadProjectImage: vi.fn<Projects['uploadProjectImage']>().mockResolvedValue(undefined),
    deleteProjectFile: vi.fn<Projects['deleteProjectFile']>().mockResolvedValue(undefined),
  };
  const change = vi.fn<ProjectBoard['change']>().mockResolvedValue(undefined);
  const project = json && { id: 3, name: 'House', type: 1, background: 'plan.png', json, ...json };
  const load = () => Promise.resolve();
  const saves = new Queue();
  const board = project && { id: 3, project, saves, change, reload: load, loadPicture: load, isLoading: false };
  const foreground = new Foreground(observable({ isActive: true }));
  const draft = new ProjectDraft(projects as unknown as Projects, foreground, board as unknown as ProjectBoard);
  return { projects, project, board, change, draft };
}

test('a picture that the cloud refuses is sent again with the next attempt', async () => {
  const { projects, change, draft } = start({ settings: { grid: 5, color: '' } });
  draft.change({ name: ' Cottage ', hasColour: true, colour: 'E8EAEE' });
  expect([await draft.save(), change.mock.calls.length]).toEqual([undefined, 0]);
  draft.change({ colour: '#e8eaee' });
  draft.setPicture(new File(['x'], 'PLAN.PNG'));
  projects.uploadProjectImage.mockRejectedValueOnce(new Error('HTTP 500'));
  expect([await draft.save(), draft.error !== undefined]).toEqual([undefined, true]);
  expect([await draft.save(), draft.error]).toEqual([3, undefined]);
  expect(change.mock.lastCall).toEqual([
    { name: 'Cottage', type: 1, settings: { grid: 5, names: true, color: '#e8eaee' } },
  ]);
  expect(projects.uploadProjectImage.mock.lastCall![1].type).toBe('image/png');
});

test('a new colour does not undo later changes by others', async () => {
  const { project, change, draft } = start({ settings: { color: '' } });
  draft.change({ hasColour: true, colour: '#ffffff' });
  Object.assign(project!, { name: 'Cottage', json: { settings: { grid: 5 } } });
  await draft.save();
  expect(change.mock.lastCall).toEqual([
    { name: 'Cottage', type: 1, settings: { grid: 5, names: true, color: '#ffffff' } },
  ]);
});

test.each(versions)(
  '%s: changes to a project while the app is in the background count as soon as it is back',
  async (version) => {
    const { cloud, access, store, lists, newCabinet, foreground, setActive } = startLists(version);
    const project = new OpenProject({ lists, objects: store }, 1);
    project.open();
    await expect.poll(() => project.board.isLoading).toBe(false);
    const doAway = async (method: string, path: string, params: JsonMap) => {
      setActive(false);
      const headers = { authorization: `Bearer ${access.token}`, 'content-type': 'application/json' };
      const body = JSON.stringify(params);
      await cloud.fetch(new Request(`${access.address}/api/${version}/${path}`, { method, headers, body }));
      setActive(true);
    };
    await doAway('PATCH', 'projects/1', { name: 'Cottage', type: 1, settings: {} });
    const draft = new ProjectDraft(new Projects(newCabinet), foreground, project.board);
    draft.change({ showsNames: false });
    await draft.save();
    expect(cloud.calls.at(-1)!.params).toMatchObject({ name: 'Cottage', settings: { names: false } });
    await doAway('DELETE', 'projects', { ids: [1] });
    await expect.poll(() => project.board.failure).toBeInstanceOf(ServerFailure);
    project.close();
  },
);

test('a save keeps what an earlier one, which is still in flight, changes', async () => {
  const { cloud, store, lists, newCabinet, foreground } = startLists('v4');
  const project = new OpenProject({ lists, objects: store }, 1);
  project.open();
  await expect.poll(() => project.board.project).toBeDefined();
  const save = (changes: Parameters<ProjectDraft['change']>[0]) => {
    const draft = new ProjectDraft(new Projects(newCabinet), foreground, project.board);
    draft.change(changes);
    return draft.save();
  };
  cloud.fail('PATCH projects/:id', { late: 50 });
  await Promise.all([save({ name: 'Cottage' }), save({ showsNames: false })]);
  expect(cloud.calls.at(-1)!.params).toMatchObject({ name: 'Cottage', settings: { names: false } });
  project.close();
});

test.each(versions)('%s: a new plan is shown even if it was saved while the app was away', async (version) => {
  vi.useFakeTimers();
  const { cloud, store, lists, newCabinet, foreground, setActive } = startLists(version);
  const project = new OpenProject({ lists, objects: store }, 1);
  project.open();
  await vi.advanceTimersByTimeAsync(100);
  const draft = new ProjectDraft(new Projects(newCabinet), foreground, project.board);
  draft.setPicture(new File(['<svg/>'], 'plan.svg', { type: 'image/svg+xml' }));
  cloud.fail('PUT projects/:id/image', { late: 70_000 });
  void draft.save();
  await vi.advanceTimersByTimeAsync(100);
  setActive(false);
  await vi.advanceTimersByTimeAsync(70_000);
  setActive(true);
  await vi.advanceTimersByTimeAsync(100);
  expect(await project.board.plan!.text()).toBe('<svg/>');
  project.close();
  vi.useRealTimers();
});

test('a save is sent even if the page is left before the changes by others have arrived', async () => {
  vi.useFakeTimers();
  const { board, change, draft } = start({ settings: {} });
  board!.isLoading = true;
  const saving = draft.save();
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  expect([await saving, change.mock.calls.length]).toEqual([3, 1]);
});

test('a plan’s colour can be switched off', async () => {
  const { change, draft } = start({ settings: { color: '#ffffff' } });
  draft.change({ hasColour: false });
  await draft.save();
  expect(change.mock.lastCall).toEqual([{ name: 'House', type: 1, settings: { names: true, color: '' } }]);
});

test('a map keeps its picture, and its centre is sent only when the user has set it', async () => {
  const { projects, change, draft } = start({ type: 2, zoom: { level: 4 }, settings: {} });
  draft.setPicture(undefined);
  await draft.save();
  expect([change.mock.calls.length, projects.deleteProjectFile.mock.calls.length]).toEqual([1, 0]);
  draft.change({ newCentre: { latitude: 55, longitude: 37 } });
  await draft.save();
  expect(change.mock.lastCall).toEqual([{ zoom: { level: 4, map: { lat: 55, lng: 37 } } }]);
});
