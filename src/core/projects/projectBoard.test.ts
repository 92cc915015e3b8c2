import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectionFailure, SwallowedRequest } from '../api/errors';
import { startLists } from '../lists/testLists';
import { settle, type Version, versions } from '../realtime/testStreams';
import { ProjectBoard } from './projectBoard';
import { Projects } from './projects';

function startProject(version: Version) {
  const { feeds, store, ...others } = startLists(version);
  return { ...others, board: new ProjectBoard(feeds, store, 1, others.newCabinet) };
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
  // The new picture has the old one's file name.
  await newCabinet.upload('projects/1/image', 'PUT', new Blob(['<svg/>'], { type: 'image/svg+xml' }));
  await settle();
  expect([board.project!.name, asked()]).toEqual(['House', 2]);
  cloud.fail('GET projects/:id/image', { status: 500 });
  await newCabinet.upload('projects/1/image', 'PUT', new Blob(['<svg />'], { type: 'image/svg+xml' }));
  await settle();
  void board.loadPicture();
  expect([board.picture.state, board.plan]).toEqual(['loading', undefined]);
  await settle();
  expect(await board.plan?.text()).toBe('<svg />');
  await newCabinet.v3Call('projects/1', 'PATCH', { name: 'House', type: 2, settings: {} });
  await settle();
  expect([board.hasPicture, asked()]).toEqual([false, 4]);
  board.close();
  await settle();
  expect([cloud.streams.open.size, cloud.missed]).toEqual([version === 'v3' ? 0 : 1, []]);
});

test('a picture may take minutes to upload and to download', async () => {
  const { cloud, newCabinet, board } = startProject('v4');
  await board.refresh();
  await settle();
  cloud.delay = 40_000;
  const stored = new Projects(newCabinet).uploadProjectImage(1, new Blob(['<svg/>'], { type: 'image/svg+xml' }));
  await vi.advanceTimersByTimeAsync(40_100);
  await stored;
  await vi.advanceTimersByTimeAsync(40_100);
  expect(await board.plan?.text()).toBe('<svg/>');
  board.close();
});

test('the cloud may report a moved tile as a project; the missing object of a new tile is requested once', async () => {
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

test('a tile is added once, replaced as a whole, and told from a project by its path', async () => {
  const { cloud, board } = startProject('v3');
  await board.refresh();
  await settle();
  const send = async (type: string, body: string) => {
    [...cloud.streams.open].at(-1)!.send(type, body);
    await settle();
  };
  const asked = (part: string) => cloud.calls.filter(({ path }) => path.includes(part)).length;
  await send('add', '{"tiles":{"2":{"id":2,"x":1,"y":1}}}');
  expect(places(board)[1]).toEqual([44, 560, 170]);
  await send('update', '{"updates":[{"instance":{"root":"tiles"},"jsonpath":"2","value":{"object_id":44,"x":3}}]}');
  expect([places(board)[1], board.tiles[1]!.name]).toEqual([[44, 3, 0], board.tiles[1]!.object!.name]);
  await send('update', '{"updates":[{"instance":{"root":"projects"},"jsonpath":"1.x","value":9}]}');
  expect([places(board)[0], board.project!.json.x]).toEqual([[33, 9, 170], undefined]);
  expect(asked('/image')).toBe(1);
  await send('update', '{"updates":[{"instance":{"root":"projects"},"jsonpath":"1.background","value":"plan.svg"}]}');
  expect(asked('/image')).toBe(2);
  await send('add', '{"tiles":{"7":{"id":7,"project_id":2,"object_id":0}}}');
  expect([board.tiles.at(-1)!.projectId, asked('/sse/')]).toEqual([2, 1]);
});

test('of three moves the first and the last are sent, and the tile never jumps back', async () => {
  const { cloud, board } = startProject('v3');
  await board.refresh();
  await settle();
  const seen: number[] = [];
  const stop = autorun(() => seen.push(board.tiles[0]!.x));
  const failures: unknown[] = [];
  const move = (x: number) => board.move(1, { x, y: 5 }, (failure) => failures.push(failure));
  const sent = () => cloud.calls.filter(({ method }) => method === 'PATCH').map(({ params }) => params);
  cloud.delay = 500;
  void move(10);
  void move(20);
  void move(30);
  await settle(2000);
  stop();
  expect(sent()).toEqual([
    { x: 10, y: 5 },
    { x: 30, y: 5 },
  ]);
  expect(seen.join()).toMatch(/^180,10,20,30(,30)*$/);
  cloud.fail('PATCH projects/:id/:tile', { status: 500 });
  await Promise.all([move(40), move(50), settle(2000)]);
  expect([failures.length, board.tiles[0]!.x]).toEqual([1, 50]);
});

test('a move that was lost with the connection, which is back, shows as the cloud has it', async () => {
  const { newCabinet, board } = startProject('v4');
  await board.refresh();
  await settle();
  let fail = (_failure: Error) => {};
  vi.spyOn(newCabinet, 'v3Call').mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const move = board.move(1, { x: 10, y: 5 }, () => {});
  // The page loads the project as soon as the connection is back, but the request fails only seconds later.
  await board.reload();
  expect(places(board)[0]).toEqual([33, 10, 5]);
  fail(new ConnectionFailure(new SwallowedRequest('')));
  await move;
  await settle();
  expect(places(board)[0]).toEqual([33, 180, 170]);
  board.close();
});
