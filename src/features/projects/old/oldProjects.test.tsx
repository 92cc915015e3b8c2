import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { TimeoutFailure } from '../../../core/api/errors';
import { makeClients } from '../../../core/api/testClients';
import type { App } from '../../../core/app';
import { Notices } from '../../../core/notices';
import { type ObjectServices, ObjectStore } from '../../../core/objects/objectStore';
import { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { drawNavigator, press, step, texts, type } from '../../../ui/navigation/testStage';
import { addProject } from './addProject';
import OldProjects from './OldProjects';
import './ProjectSettingsPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

class Watcher {
  observe() {}
  unobserve() {}
  disconnect() {}
}

/** Opens the projects of a home with one project: a grid with a sensor on it. */
async function openProjects() {
  for (const name of ['IntersectionObserver', 'ResizeObserver']) vi.stubGlobal(name, Watcher);
  const clients = makeClients('old');
  const { cloud, oldCabinet } = clients;
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  const equipments = { 3101: { id: 3101, x: 10, y: 20 } };
  const project_data = { equipments, projects: {}, clouse_name: true };
  home.projects.splice(0, Infinity, { id: 7, name: 'Cellar', project_type: 3, main_project: 0, project_data });
  const notices = new Notices();
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const app = { ...clients, notices, platform: memoryPlatform(), theme: { isDark: false } } as unknown as App;
  const browser = new ProjectBrowser({ objects, oldCabinet });
  onTestFinished(() => browser.close());
  const navigator = await drawNavigator(app, undefined, { objects });
  await step(() => void navigator.push(OldProjects, { browser, isShown: true }));
  await shown('projects.row.7');
  /** The requests since the last call, except those that only read. */
  const sent = () =>
    cloud.calls.splice(0).flatMap(({ path, params: { token: _token, ...params } }) => {
      const name = path.split('/').at(-1)!;
      return /^(get_|list)/.test(name) ? [] : [[name, params] as const];
    });
  return { cloud, home, browser, navigator, oldCabinet, sent };
}

const shown = (id: string) => expect.poll(() => texts(`[data-testid="${id}"]`).length).toBe(1);
const openSettings = async () => {
  if (!texts('[data-testid="project.settings"]').length) await press('project.menu');
  await press('project.settings');
  await shown('project.name');
};

test('settings take effect once the cloud has accepted all; "Back" leaves the project as it was', async () => {
  const { cloud, home, browser, sent } = await openProjects();
  await press('projects.row.7');
  await shown('project.element.object.3101');
  await openSettings();
  await press('project.kind.1');
  sent();
  await press('nav.back');
  expect([browser.openProject!.plan!.type, sent()]).toEqual([3, []]);

  await openSettings();
  await type(document.querySelector('[data-testid="project.name"]')!, 'Boiler room');
  await press('project.kind.1');
  // Another phone has removed the sensor meanwhile.
  home.projects[0]!.project_data = { equipments: {}, projects: {}, clouse_name: true };
  cloud.fail('projects/change_project_data', { error: 5000010034 });
  await press('editor.save');
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  await press('editor.save');
  await expect.poll(() => texts('[data-testid="project.title"]')).toEqual(['Boiler room']);
  const data = { img: { src: null, id: null }, equipments: {}, projects: {}, clouse_name: true };
  const plan = { id_project: 7, type: 1, name: 'Boiler room', set_main: 0, project_data: data };
  expect(sent()).toEqual([
    ['change_project_name', { id_project: 7, name: 'Boiler room' }],
    // The refused request.
    ['change_project_data', {}],
    ['change_project_data', plan],
    ['change_project_type', { id_project: 7, type: 1 }],
  ]);
});

test('the switches of an existing project take effect at once, without its unsaved settings', async () => {
  const { home, browser } = await openProjects();
  await press('projects.row.7');
  await shown('project.element.object.3101');
  await openSettings();
  await press('project.kind.1');
  await press('project.names');
  await press('project.main');
  await shown('project.isMain');
  const project_data = { equipments: { 3101: { x: 10 } }, clouse_name: false };
  await expect.poll(() => home.projects[0]).toMatchObject({ project_type: 3, main_project: 1, project_data });

  await press('nav.back');
  await openSettings();
  // Another phone has made another project the main one.
  home.projects[0]!.main_project = 0;
  await step(() => browser.openProject!.load());
  await shown('project.main');
  expect(document.querySelector('[data-testid="project.main"] input:checked')).toBeNull();
});

test('what the user changes while earlier changes are still on their way undoes none of them', async () => {
  const { cloud, home, browser } = await openProjects();
  const equipments = { 3101: { id: 3101, x: 10, y: 20 }, 3102: { id: 3102, x: 30, y: 40 } };
  home.projects[0]!.project_data = { equipments, projects: {}, clouse_name: true };
  const openProject = async () => {
    await press('projects.row.7');
    await shown('project.element.object.3102');
  };
  await openProject();
  let arrive = () => {};
  cloud.fail('projects/change_project_data', { late: new Promise<void>((resolve) => (arrive = resolve)) });
  browser.openProject!.moveObject(3101, { x: 60, y: 60 });
  await openSettings();
  await type(document.querySelector('[data-testid="project.name"]')!, 'Boiler room');
  await press('editor.save');
  await press('nav.back');
  await step(() => browser.show());
  await openProject();
  browser.openProject!.moveObject(3102, { x: 70, y: 70 });
  arrive();
  const project_data = { equipments: { 3101: { x: 60 }, 3102: { x: 70 } } };
  await expect.poll(() => home.projects[0]).toMatchObject({ name: 'Boiler room', project_data });
});

test('a project is listed even if the response to its creation was lost, and one with its name stays as it is', async () => {
  const { home, browser, navigator, oldCabinet, sent } = await openProjects();
  home.projects[0]!.name = 'New project';
  sent();
  const { projects } = oldCabinet;
  const set = projects.set.bind(projects);
  vi.spyOn(projects, 'set').mockImplementationOnce(async (...request) => {
    await set(...request);
    throw new TimeoutFailure(0);
  });
  await step(() => void addProject(navigator, browser));
  await press('project.names');
  await press('editor.save');
  await expect.poll(() => texts('[role=alert]').join()).toContain('it may be there already');
  await press('nav.back');
  await expect.poll(() => texts('[data-testid^="projects.row."]:not([data-testid$=".delete"])')).toHaveLength(2);
  expect(sent().map(([name]) => name)).toEqual(['set_project']);
});

test('a project is deleted after a confirmation, and another one created', async () => {
  const { home, sent } = await openProjects();
  sent();
  await press('projects.row.7.delete');
  await press('project.remove.confirm');
  await shown('projects.addFirst');
  await press('projects.addFirst');
  await shown('project.name');
  await press('editor.save');
  await expect.poll(() => texts('[data-testid^="projects.row."]:not([data-testid$=".delete"])')).toHaveLength(1);
  expect(sent().map(([name]) => name)).toEqual(['delete_project', 'set_project']);
  expect(home.projects).toHaveLength(1);
});

test('a project closes when another phone has deleted it, but not if it or its objects are refused once', async () => {
  const { cloud, home, browser } = await openProjects();
  await press('projects.row.7');
  await shown('project.element.object.3101');
  for (const path of ['objects/list', 'projects/get_project']) {
    cloud.fail(path, { error: 5000010034 });
    await step(() => browser.openProject!.load());
    expect(texts('[data-testid="project.element.object.3101"]')).toHaveLength(1);
  }
  home.projects.pop();
  await step(() => browser.openProject!.load());
  await expect.poll(() => texts('[data-testid="projects.addFirst"]')).toHaveLength(1);
});

test('a plan shows that its picture is still loading', async () => {
  const { home } = await openProjects();
  Object.assign(Image.prototype, { decode: () => new Promise(() => {}) });
  const project_data = { img: { src: 'cottage.svg', id: 1 }, equipments: {}, projects: {}, clouse_name: true };
  Object.assign(home.projects[0]!, { project_type: 1, project_data });
  await press('projects.row.7');
  await shown('project.menu');
  expect(texts('[role=status]')).toHaveLength(1);
});
