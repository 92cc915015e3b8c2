import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { loseAnswer, openHome } from '../../../tests/home';
import { Projects } from '../../core/projects/projects';
import { mockIntersections } from '../../ui/lists/mockIntersections';
import { press, step, texts, type } from '../../ui/navigation/testStage';
import { OpenProject } from './openProject';
import { ProjectDraft } from './projectDraft';
import ProjectPage from './ProjectPage';
import ProjectsPage from './ProjectsPage';

async function open(page: 'list' | 'plan', picture = Promise.resolve()) {
  const home = await openHome();
  const { navigator } = home;
  Object.assign(Image.prototype, { decode: () => picture });
  Object.assign(URL, { createObjectURL: () => 'blob:plan', revokeObjectURL() {} });
  await step(() => void (page === 'list' ? navigator.push(ProjectsPage, {}) : navigator.push(ProjectPage, { id: 1 })));
  const sent = () =>
    home.cloud.calls
      .filter(({ method, path }) => path.includes('/projects') && method !== 'GET')
      .map(({ method, params }) => [method, params] as const);
  return { ...home, sent };
}

const alerts = () => texts('[role=alert]').join();
const shown = (id: string) => expect.poll(() => texts(`[data-testid="${id}"]`).length).toBe(1);
const tick = (id: string) => step(() => document.querySelector<HTMLElement>(`[data-testid="${id}"] input`)!.click());

test('the question before a deletion names all projects, and stays open after a refusal', async () => {
  const { cloud, sent } = await open('list');
  await shown('projects.row.1');
  await press('projects.add');
  await type(document.querySelector('[data-testid="project.name"]')!, ' Cellar ');
  await press('project.save');
  await expect.poll(() => texts('[data-testid="project.title"]')).toEqual(['Cellar']);
  await press('nav.back');
  await tick('projects.row.1.check');
  const copy = () => document.querySelector<HTMLButtonElement>('[data-testid="projects.list.clone"]')!;
  expect(copy().disabled).toBe(false);
  await tick('projects.row.2.check');
  expect(copy().disabled).toBe(true);
  cloud.fail('DELETE projects', { error: 1001 });
  await press('projects.list.delete');
  expect(texts('p').join()).toContain('\n\nGround floor\nCellar');
  await press('projects.list.delete.confirm');
  await expect.poll(alerts).not.toBe('');
  await press('projects.list.delete.confirm');
  await expect.poll(() => texts('[data-testid^="projects.row."]')).toEqual([]);
  expect(sent()).toEqual([
    ['POST', { name: 'Cellar', type: 1 }],
    ['DELETE', {}],
    ['DELETE', { ids: [1, 2] }],
  ]);
});

test('the second tap on “Copy” doesn’t open the copy, which appears in its place', async () => {
  const { navigator } = await open('list');
  await press('projects.row.1.check');
  const { contentChanges } = navigator;
  await press('projects.list.clone');
  await expect.poll(() => texts('[data-testid="projects.list.clone"]')).toEqual([]);
  expect(navigator.contentChanges).toBe(contentChanges + 1);
});

test('the list shows created, copied and deleted projects even if the cloud’s response was lost', async () => {
  const { app, navigator } = await open('list');
  const rows = () => texts('[data-testid^="projects.row."]:not([data-testid$=".check"])');
  await shown('projects.row.1');
  await press('projects.add');
  await type(document.querySelector('[data-testid="project.name"]')!, 'Cellar');
  loseAnswer(app);
  await press('project.save');
  await expect.poll(alerts).toContain('it may be there already');
  await step(() => navigator.back());
  await expect.poll(rows).toHaveLength(2);

  await tick('projects.row.1.check');
  loseAnswer(app);
  await press('projects.list.clone');
  await expect.poll(rows).toHaveLength(3);
  loseAnswer(app);
  await press('projects.list.delete');
  await press('projects.list.delete.confirm');
  await expect.poll(rows).toHaveLength(2);
});

test('the list shows the new name of a project even if the user returned to it before the cloud’s response', async () => {
  const { cloud, navigator } = await open('list');
  const click = async (id: string) => {
    await shown(id);
    await step(() => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)!.click());
  };
  for (const id of ['projects.row.1', 'project.menu', 'project.settings']) await click(id);
  await type(document.querySelector('[data-testid="project.name"]')!, 'Cellar');
  let respond = () => {};
  cloud.fail('PATCH projects/:id', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await press('project.save');
  for (let pages = 0; pages < 2; pages++) await step(() => navigator.back());
  await shown('projects.row.1');
  respond();
  await expect.poll(() => texts('main').join()).toContain('Cellar');
});

test('when the cloud refuses further projects, the page says why, and a retry loads them', async () => {
  const { app, cloud, navigator } = await openHome();
  const reachEnd = mockIntersections();
  for (let at = 2; at <= 30; at++) await app.newCabinet.v3Call('projects', 'POST', { name: `House ${at}`, type: 1 });
  await step(() => void navigator.push(ProjectsPage, {}));
  const rows = () => texts('[data-testid^="projects.row."][data-testid$=".check"]').length;
  await expect.poll(rows).toBe(25);
  cloud.fail('GET projects', { error: 5022 });
  await reachEnd();
  await expect.poll(alerts).toContain('The system is offline');
  expect(rows()).toBe(25);
  await press('projects.retry');
  await expect.poll(rows).toBe(30);
  expect(alerts()).toBe('');
});

/** Selects two devices, and returns their ids. */
async function chooseTwo() {
  await shown('project.element.1');
  await press('project.add');
  await press('projects.add.devices');
  await expect.poll(() => texts('[data-testid$=".check"]').length).toBeGreaterThan(2);
  const [, ...boxes] = document.querySelectorAll<HTMLElement>('[data-testid$=".check"]');
  const chosen = boxes.slice(0, 2);
  for (const box of chosen) await step(() => box.querySelector('input')!.click());
  return chosen.map(({ dataset }) => Number(dataset.testid!.split('.')[2]));
}

const areOnPlan = (count: number) => expect.poll(() => texts('[data-testid^="project.element."]').length).toBe(count);

test('of two devices, only the one that the cloud has refused is sent again', async () => {
  const { cloud, sent } = await open('plan');
  const ids = await chooseTwo();
  const { objects } = cloud.accounts[0]!.home;
  const refused = objects.get(ids[1]!)!;
  objects.delete(ids[1]!);
  await press('picker.save');
  await expect.poll(alerts).toBe('Could not add it');
  objects.set(ids[1]!, refused);
  await press('Retry');
  await areOnPlan(5);
  expect(sent().map(([, params]) => params.object_id)).toEqual([ids[0], ids[1], ids[1]]);
});

test('a retry puts a device on the plan only once if the cloud had added it and only its answer got lost', async () => {
  const { app, sent } = await open('plan');
  const ids = await chooseTwo();
  loseAnswer(app);
  await press('picker.save');
  await expect.poll(alerts).toBe('Could not add it');
  await areOnPlan(4);
  await press('Retry');
  await areOnPlan(5);
  expect(sent().map(([, params]) => params.object_id)).toEqual(ids);
});

test('going back while the first of two devices is in flight keeps the other off the plan', async () => {
  const { cloud, sent } = await open('plan');
  const ids = await chooseTwo();
  let answer = () => {};
  cloud.fail('POST projects/:id', { late: new Promise<void>((resolve) => (answer = resolve)) });
  await press('picker.save');
  await press('decision.back');
  await step(answer);
  await press('projects.add.devices');
  await expect.poll(() => texts('[data-testid="picker.save"]:not([aria-disabled])').length).toBe(1);
  const added = () => sent().map(([, params]) => params.object_id);
  expect(added()).toEqual([ids[0]]);
  await press('picker.save');
  await areOnPlan(5);
  expect(added()).toEqual(ids);
});

test.each([
  ['plan', 1],
  ['map', 2],
])('a %s disappears when another phone has deleted it, but not if it is refused once', async (_, type) => {
  const { app, cloud } = await open('plan');
  await app.newCabinet.v3Call('projects/1/', 'PATCH', { name: 'House', type, settings: {} });
  await expect.poll(() => texts('[data-testid="project.plan"]').length).toBe(type === 1 ? 1 : 0);
  await shown('project.element.1');
  const returnTo = async () => {
    const asked = () => cloud.calls.filter(({ path }) => path.endsWith('projects/1')).length;
    const before = asked();
    for (const isActive of [false, true]) await step(() => (app.foreground.isActive = isActive));
    await expect.poll(asked).toBeGreaterThan(before);
  };
  cloud.fail('GET projects/:id', { error: 5022 });
  await returnTo();
  expect(texts('[data-testid="project.element.1"]')).toHaveLength(1);
  await app.newCabinet.v3Call('projects', 'DELETE', { ids: [1] });
  await returnTo();
  await shown('project.retry');
  expect(texts('[data-testid="project.element.1"]')).toHaveLength(0);
});

test('once the connection is back, a plan loads the places of its elements again', async () => {
  const { app, cloud } = await open('plan');
  await shown('project.element.1');
  const loads = () => cloud.calls.filter(({ method, path }) => method === 'GET' && path.endsWith('projects/1')).length;
  const loadsBefore = loads();
  for (const isLost of [true, false]) await step(() => runInAction(() => (app.connection.isLost = isLost)));
  await expect.poll(loads).toBe(loadsBefore + 1);
});

test('until its picture has loaded, a plan shows progress and takes no elements', async () => {
  let draw = () => {};
  await open('plan', new Promise((resolve) => (draw = resolve)));
  await shown('project.menu');
  expect([texts('[role=status]').length, texts('[data-testid="project.add"]').length]).toEqual([1, 0]);
  await step(draw);
  await shown('project.add');
});

test('after a visit to another project, a plan stays until it has loaded again, and its picture even longer', async () => {
  const { cloud, hub } = await openHome();
  const project = new OpenProject(hub, 1);
  project.open();
  await expect.poll(() => project.board.plan).toBeDefined();
  const { plan } = project.board;
  cloud.fail('GET projects/:id', 'drop');
  cloud.fail('GET projects/:id/image', 'hang');
  await project.pauseDuring(Promise.resolve());
  expect([project.board.isClosed, project.board.tiles.length, project.board.plan]).toEqual([false, 3, plan]);
  project.close();
});

test('a picture that is still uploading is replaced by the next one', async () => {
  const { cloud, hub, app } = await openHome();
  const { board } = new OpenProject(hub, 1);
  await board.refresh();
  const save = async (name: string) => {
    const draft = new ProjectDraft(new Projects(app.newCabinet, hub.pictureUploads), app.foreground, board);
    draft.setPicture(new File([name], name));
    return [await draft.save(), draft.error];
  };
  cloud.fail('PUT projects/:id/image', 'hang');
  const first = save('first.png');
  await expect.poll(() => cloud.calls.filter(({ method }) => method === 'PUT').length).toBe(1);
  expect([await save('second.png'), await first]).toEqual([
    [1, undefined],
    [undefined, undefined],
  ]);
  board.close();
});
