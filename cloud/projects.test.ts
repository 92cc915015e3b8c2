import { expect, test } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { createCloud } from './createCloud';
import { makeClient } from './testClient';

test('an old project is saved as a whole, in its exact form', async () => {
  const cloud = createCloud(['projects']);
  const token = cloud.signIn('otto@home.test', 'old');
  const request = async (name: string, params: JsonMap) => {
    const body = name.startsWith('get') ? new URLSearchParams() : new FormData();
    body.set('j', JSON.stringify({ ...params, token }));
    const answer = await cloud.fetch(
      new Request(`http://api.home.test/api/projects/${name}`, { method: 'POST', body }),
    );
    return (await answer.json()) as JsonMap;
  };
  const project = { type: 3, name: 'Cellar', set_main: 1 };
  const { id_project: id } = await request('set_project', {
    ...project,
    project_data: { equipments: [], projects: [] },
  });
  const save = (equipments: JsonMap) =>
    request('change_project_data', {
      ...project,
      id_project: id!,
      project_data: { equipments, projects: {}, clouse_name: true },
    });
  expect((await save({ 3102: { id: 3101, x: 1, y: 2 } })).success).toBe(false);
  expect((await save({ 3102: { id: 3102, x: 1, y: 2 } })).success).toBe(true);
  const main = await request('get_main_project', {});
  expect([main.id, main.project_type, main.project_data]).toEqual([
    id,
    3,
    { equipments: { 3102: { id: 3102, x: 1, y: 2 } }, projects: {}, clouse_name: true },
  ]);
});

test('on v3, a map sends a moved element as if it were a project', async () => {
  const { request, follow } = makeClient('box', ['controllers']);
  const stream = await follow('sse/projects/2');
  const events = [await stream.next(), await stream.next()];
  expect(Object.keys(events[1]!.body.projects as JsonMap)).toEqual(['1', '2']);
  await request('PATCH', 'projects/2/1', { x: 37.5, y: 55.5 });
  expect((await stream.next())!.body.updates).toMatchObject([{ instance: { root: 'projects' }, jsonpath: '1.x' }, {}]);
  const change = async (body: JsonMap) => (await request('PATCH', 'projects/2', body)).status;
  expect([await change({ name: 'Here' }), await change({ zoom: { map: { lat: 55, lng: 37 } } })]).toEqual([400, 200]);
});
