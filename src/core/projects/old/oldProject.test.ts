import { expect, onTestFinished, test } from 'vitest';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { type ObjectServices, ObjectStore } from '../../objects/objectStore';
import { ProjectBrowser } from './projectBrowser';

const [floor, desk] = [31, 33];

/** Two projects: a picture with two devices, of which the cloud lists only one, and a grid that is placed on it. */
async function openProject() {
  const clients = makeClients('old');
  const { cloud, oldCabinet } = clients;
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  const place = (id: number, x: number, y: number) => ({ id, x, y });
  home.projects.splice(0);
  home.projects.push(
    {
      id: floor,
      name: 'Ground floor',
      project_type: 1,
      main_project: 1,
      project_data: {
        img: { src: 'floor.svg', id: 900 },
        equipments: { 3101: place(3101, 10, 20), 777: place(777, 1, 2) },
        projects: { [desk]: { ...place(desk, 5, 5), height: 20, width: 30 } },
        clouse_name: false,
      },
    },
    { id: desk, name: 'Heating', project_type: 3, main_project: 0, project_data: { equipments: [], projects: [] } },
  );
  const notices = new Notices();
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const browser = new ProjectBrowser({ objects, oldCabinet });
  onTestFinished(() => browser.close());
  await browser.restore();
  const project = browser.openProject!;
  await project.load();
  const kept = () => home.projects.find(({ id }) => id === floor)!.project_data as Record<string, JsonMap>;
  const records = [3102, 3103, 3201].map((id) => parseObjectRecord(home.objects.get(id)!.json));
  return { cloud, home, notices, browser, project, kept, records };
}

test('new objects are saved at once, and keep everything else on the plan, also when the project is left', async () => {
  const { cloud, browser, project, kept, records } = await openProject();
  const page = { id_object: [777, 3101], list_raraz: 0, list_amount: 2 };
  expect(cloud.calls.find(({ path }) => path.endsWith('objects/list'))?.params).toMatchObject(page);
  expect(project.objects.map(({ id, holder }) => [id, holder?.name])).toEqual([
    [777, undefined],
    [3101, 'Hall'],
  ]);
  expect(project.projects).toMatchObject([{ id: desk, name: 'Heating', width: 30 }]);
  project.addObjects(records);
  project.moveObject(3101, { x: 11, y: 21 });
  browser.show();
  const places = { 3102: { x: 50 }, 3103: { x: 52 }, 3201: { x: 54, y: 50 }, 3101: { x: 11, y: 21 }, 777: { x: 1 } };
  await expect.poll(kept).toMatchObject({ equipments: places, img: { src: 'floor.svg', id: 900 }, clouse_name: false });
  expect(kept().projects).toEqual({ [desk]: { id: desk, x: 5, y: 5, height: 20, width: 30 } });
});

test('a load removes what was deleted elsewhere; one that began before a change here is dropped', async () => {
  const { project, kept } = await openProject();
  delete kept().equipments![777];
  await project.load();
  const late = project.load();
  project.moveObject(3101, { x: 90, y: 90 });
  await late;
  expect(project.objects).toMatchObject([{ id: 3101, x: 90 }]);
  await expect.poll(() => kept().equipments).toEqual({ 3101: { id: 3101, x: 90, y: 90 } });
});

test('a move keeps what another window has changed on the plan meanwhile', async () => {
  const { project, kept } = await openProject();
  const { equipments } = kept();
  delete equipments![777];
  equipments![3102] = { id: 3102, x: 7, y: 8 };
  project.moveObject(3101, { x: 90, y: 90 });
  const now = { 3101: { id: 3101, x: 90, y: 90 }, 3102: { id: 3102, x: 7, y: 8 } };
  await expect.poll(() => kept().equipments).toEqual(now);
  delete kept().equipments![3101];
  project.moveObject(3101, { x: 5, y: 5 });
  await expect.poll(() => kept().equipments).toEqual({ 3102: now[3102] });
});

test('after a refused save the user is told, and sees the cloud’s plan again', async () => {
  const { cloud, notices, project } = await openProject();
  cloud.fail('projects/change_project_data', { error: 5000010034 });
  project.removeObject(3101);
  expect(project.objects).toHaveLength(1);
  await expect.poll(() => project.objects).toHaveLength(2);
  expect(notices.current?.tone).toBe('error');
});

test('the cloud’s plan is shown after a failed save, even if the next edit is saved right after it', async () => {
  const { cloud, project, kept } = await openProject();
  // The cloud has taken the first edit, but its response is lost.
  kept().equipments![3101] = { id: 3101, x: 90, y: 90 };
  cloud.fail('projects/change_project_data', 'drop');
  project.moveObject(3101, { x: 90, y: 90 });
  project.moveObject(777, { x: 7, y: 7 });
  await expect.poll(() => kept().equipments![777]).toMatchObject({ x: 7 });
  await expect
    .poll(() => project.objects)
    .toMatchObject([
      { id: 777, x: 7 },
      { id: 3101, x: 90 },
    ]);
});

test('the cloud’s plan is shown after a failed save, even if a load began during it', async () => {
  const { cloud, project, kept } = await openProject();
  cloud.oldCabinet('projects/change_project_data', () => {
    kept().equipments![3101] = { id: 3101, x: 90, y: 90 };
    return new Response('', { status: 502 });
  });
  cloud.fail('objects/list', { late: 50 });
  project.moveObject(3101, { x: 90, y: 90 });
  await project.load();
  await expect.poll(() => project.objects[1]).toMatchObject({ id: 3101, x: 90 });
});

test('a project that has become the main one is shown so even if the response was lost', async () => {
  const { cloud, home, browser } = await openProject();
  browser.show({ id: desk, name: 'Heating' });
  const project = browser.openProject!;
  await project.load();
  home.projects[1]!.main_project = 1;
  cloud.fail('projects/change_main_project', 'drop');
  await project.makeMain();
  await expect.poll(() => project.plan?.isMain).toBe(true);
});

test('a deleted project closes and leaves the list at once; a refused deletion leaves it', async () => {
  const { cloud, browser } = await openProject();
  await browser.list.refresh();
  cloud.fail('projects/delete_project', { error: 5000010034 });
  await expect(browser.delete(floor)).rejects.toThrow('success != true');
  expect([browser.openProject?.id, browser.list.items.length]).toEqual([floor, 2]);
  await browser.delete(floor);
  expect(browser.openProject).toBeUndefined();
  expect(browser.list.items.map(({ id }) => id)).toEqual([desk]);
});
