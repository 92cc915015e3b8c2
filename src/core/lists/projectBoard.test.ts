import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settle, type Version, versions } from '../realtime/testStreams';
import type { ProjectBoard } from './projectBoard';
import { startLists } from './testLists';

function startProject(version: Version) {
  const { lists, store, ...others } = startLists(version);
  return { ...others, board: lists.project(1, store) };
}

const places = ({ tiles }: ProjectBoard) => tiles.map(({ object, x, y }) => [object?.id, x, y]);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: a project shows its plan and follows its tiles', async (version) => {
  const { cloud, newCabinet, board } = startProject(version);
  await board.refresh();
  await settle();
  expect(board.project).toMatchObject({ name: 'Ground floor', background: 'plan.svg' });
  expect([board.hasPicture, board.picture.value?.type]).toEqual([true, 'image/svg+xml']);
  expect(places(board)[0]).toEqual([33, 180, 170]);
  expect(board.items[0]!.isControllable).toBe(true);

  await board.add({ name: 'Beds', object_id: 91, x: 5, y: 6 });
  await newCabinet.v3Call('projects/1/1', 'PATCH', { x: 7, y: 8 });
  await newCabinet.v3Call('projects/1', 'DELETE', { ids: [2] });
  await settle();
  expect(places(board)).toEqual([
    [33, 7, 8],
    [610, 560, 460],
    [91, 5, 6],
  ]);

  const asked = () => cloud.calls.filter(({ method, path }) => method === 'GET' && path.endsWith('/image')).length;
  expect([asked(), board.plan]).toEqual([1, board.picture.value]);
  board.refusePlan();
  expect(board.plan).toBeUndefined();
  await newCabinet.v3Call('projects/1', 'PATCH', { name: 'House', type: 1, settings: {} });
  await settle();
  // The new picture has the old one's name
  await newCabinet.upload('projects/1/image', 'PUT', new Blob(['<svg/>'], { type: 'image/svg+xml' }));
  await settle();
  expect([board.project!.name, asked()]).toEqual(['House', 2]);
  await newCabinet.v3Call('projects/1', 'PATCH', { name: 'House', type: 2, settings: {} });
  await settle();
  expect([board.hasPicture, asked()]).toEqual([false, 2]);
  board.close();
  await settle();
  expect([cloud.streams.open.size, cloud.missed]).toEqual([version === 'v3' ? 0 : 1, []]);
});

test('a moved tile may be named as a project; objects that a new tile lacks are asked for once', async () => {
  const { cloud, board } = startProject('v3');
  cloud.fail('projects/:id/image', { status: 500 });
  await board.refresh();
  await settle();
  expect(board.picture.state).toBe('failed');
  const send = (type: string, body: string) => [...cloud.streams.open].at(-1)!.send(type, body);
  send('update', '{"updates":{"instance":{"root":"projects","id":1},"jsonpath":"x","value":9}}');
  send('update', '{"updates":[{"instance":{"root":"tiles"},"jsonpath":"2","operation":"delete"}]}');
  send('update', '{"updates":[{"instance":{"root":"tiles"},"jsonpath":"3.y","value":1}]}');
  send('update', '{"updates":[{"instance":{"root":"tiles"},"jsonpath":"8","operation":"add","value":{"x":2}}]}');
  await settle();
  expect([board.project!.json.x, places(board)]).toEqual([
    undefined,
    [
      [33, 9, 170],
      [610, 560, 1],
      [undefined, 2, 0],
    ],
  ]);
  const boiler = () => board.tiles[1]!.object;
  send('update', '{"updates":[{"instance":{"root":"objects"},"jsonpath":"610.name","value":"Stove"}]}');
  await settle();
  expect(boiler()!.name).toBe('Stove');
  send('update', '{"updates":[{"instance":{"root":"objects"},"jsonpath":"610","operation":"delete"}]}');
  await settle();
  expect(boiler()).toBeUndefined();
  send('update', '{"updates":[{"instance":{"root":"objects"},"jsonpath":"610","value":{"name":"Boiler"}}]}');
  await settle();
  expect(boiler()).toMatchObject({ id: 610, name: 'Boiler' });

  const streams = () => cloud.calls.filter(({ path }) => path.includes('/sse/')).length;
  send('add', '{"tiles":{"5":{"id":5,"object_id":92}}}');
  await settle();
  expect([streams(), board.picture.state]).toEqual([2, 'loaded']);
  send('add', '{"tiles":{"5":{"id":5,"object_id":92}}}');
  await settle();
  expect(streams()).toBe(2);
});
