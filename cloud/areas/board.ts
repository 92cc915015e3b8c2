import { overlap, type Placement, readBoardLayout, tileSpan } from '../../src/core/board/layout';
import type { JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { type Account, perAccount } from '../accounts';
import { checkNames, idsIn, refuse } from '../answers';
import { catalog } from '../catalog';
import type { Cloud } from '../cloud';
import type { Home } from '../home';
import { nextId, LiveDocument, serveLiveDocument } from '../liveDocuments';

/** The workspaces of a new account, with the object and the preset of each tile. */
const furniture: [name: string, tiles: [object: number, preset: number][]][] = [
  [
    'Home',
    [
      [33, 1],
      [602, 1],
      [652, 1],
      [610, 1],
      [27, 1],
      [412, 1],
    ],
  ],
  [
    'Basement',
    [
      [640, 3],
      [620, 4],
      [304, 1],
      [44, 1],
      [615, 3],
      [630, 1],
      [660, 1],
    ],
  ],
];

const mostWorkspaces = 10;
const largestSize = 25;

const boards = perAccount(({ home }) => furnishedBoard(home));

/** Adds the tiles that a system had in the old cabinet, on a workspace of their own. */
export function moveTiles(user: Account, system: number) {
  const picture = boards(user);
  const id = nextId(picture.records('workspaces').keys());
  const { home } = user;
  const ids = [...home.objects.values()]
    .filter((object) => object.system_id === system)
    .map((object) => Number(object.id));
  picture.add('workspaces', [{ id, name: String(home.objects.get(system)?.name), order: id - 1 }]);
  picture.add(
    'widgets',
    placeTiles(
      home,
      id,
      nextId(picture.records('widgets').keys()),
      ids.map((object) => [object, 1]),
    ),
  );
}

/** The board's workspaces and tiles. */
export function board(cloud: Cloud) {
  serveLiveDocument(cloud, 'widgets', ({ user }) => boards(user));

  cloud.newCabinet('POST', 'widgets/workspaces', ({ user, params }) => {
    checkNames(params, 'name', 'order');
    const { name, order } = params;
    const workspaces = boards(user).records('workspaces');
    if (typeof name !== 'string' || typeof order !== 'number') return refuse(1001);
    if (workspaces.size >= mostWorkspaces) return refuse(6001);
    const id = nextId(workspaces.keys());
    boards(user).add('workspaces', [{ id, name, order }]);
    return { id };
  });
  cloud.newCabinet('PATCH', 'widgets/workspaces/:id', ({ user, id, params }) => {
    checkNames(params, 'name');
    const { name } = params;
    if (!boards(user).records('workspaces').has(id)) return refuse(6006);
    if (typeof name !== 'string' || !name.trim()) return refuse(1007);
    boards(user).change('workspaces', [{ id, name }]);
    return {};
  });
  cloud.newCabinet('DELETE', 'widgets/workspaces', ({ user, params }) => {
    checkNames(params, 'ids');
    const ids = idsIn(params.ids);
    const tiles = [...boards(user).records('widgets').values()].filter((tile) =>
      ids.includes(Number(tile.workspace_id)),
    );
    boards(user).remove({ workspaces: ids, widgets: tiles.map(({ id }) => id!) });
    return {};
  });
  cloud.newCabinet('POST', 'widgets/one', ({ user, params }) => {
    const { workspace_id, column, row, size, object_id, settings, ...others } = params;
    const preset = readJsonPath(['preset'], settings, 'integer');
    if (Object.keys(others).length || preset === undefined || !isCell(params)) return refuse(1001);
    if (!boards(user).records('workspaces').has(Number(workspace_id))) return refuse(6006);
    if (!user.home.objects.has(Number(object_id))) return refuse(5011);
    if (!Number.isInteger(size) || Number(size) < 1 || Number(size) > largestSize) return refuse(6007);
    const id = nextId(boards(user).records('widgets').keys());
    const tile = { id, workspace_id, column, row, size, object_id, settings } as JsonMap;
    if (collides([tile], tilesOf(boards(user), workspace_id))) return refuse(6002);
    boards(user).add('widgets', [tile]);
    return tile;
  });
  cloud.newCabinet('PATCH', 'widgets/positions', ({ user, params }) => {
    checkNames(params, 'workspace_id', 'items');
    const { workspace_id, items } = params;
    if (!boards(user).records('workspaces').has(Number(workspace_id))) return refuse(6006);
    const isGood = (item: JsonMap) => isCell(item) && Object.keys(item).toSorted().join() === 'column,id,row';
    if (!Array.isArray(items) || !(items as JsonMap[]).every(isGood)) return refuse(1001);
    const cells = new Map((items as JsonMap[]).map(({ id, column, row }) => [id, { column, row } as JsonMap]));
    const tiles = tilesOf(boards(user), workspace_id);
    const moved = tiles.filter(({ id }) => cells.has(id)).map((tile) => ({ ...tile, ...cells.get(tile.id) }));
    const others = tiles.filter(({ id }) => !cells.has(id));
    if (collides(moved, others)) return refuse(6002);
    boards(user).change(
      'widgets',
      moved.map(({ id, column, row }) => ({ id, column, row }) as JsonMap),
    );
    return {};
  });
  cloud.newCabinet('DELETE', 'widgets', ({ user, params }) => {
    checkNames(params, 'ids');
    boards(user).remove({ widgets: idsIn(params.ids) });
    return {};
  });
}

const isCell = ({ column, row }: JsonMap) =>
  [column, row].every((place) => Number.isInteger(place) && Number(place) >= 0);

const tilesOf = (picture: LiveDocument, workspace: unknown) =>
  [...picture.records('widgets').values()].filter((tile) => tile.workspace_id === workspace);

const placeOf = ({ column, row, size }: JsonMap): Placement => ({
  column: Number(column),
  row: Number(row),
  ...tileSpan(Number(size)),
});

/** Whether any of the tiles would overlap another one, or one of those that stay in place. */
function collides(tiles: JsonMap[], staying: JsonMap[]): boolean {
  const taken = staying.map(placeOf);
  return tiles.map(placeOf).some((place) => {
    const isTaken = taken.some((other) => overlap(place, other));
    taken.push(place);
    return isTaken;
  });
}

function furnishedBoard(home: Home): LiveDocument {
  const picture = new LiveDocument(['workspaces', 'widgets'], () => ({ selected_workspace: 1 }));
  furniture.forEach(([name, usual], at) => {
    const id = at + 1;
    const wanted = usual.filter(([objectId]) => home.objects.has(objectId));
    // An empty home begins with one workspace.
    if (at > 0 && !wanted.length) return;
    picture.add('workspaces', [{ id, name, order: at }]);
    picture.add('widgets', placeTiles(home, id, nextId(picture.records('widgets').keys()), wanted));
  });
  return picture;
}

/** Places tiles where the app itself would. */
function placeTiles(home: Home, workspace: number, first: number, wanted: [object: number, preset: number][]) {
  const tiles = wanted.map(([objectId, preset], place) => {
    const presets = catalog.widgetOf(Number(home.objects.get(objectId)?.type))?.presets ?? [];
    const size = presets.find((known) => known.id === preset)!.size;
    return { id: first + place, workspaceId: workspace, objectId, size, preset };
  });
  const homeless = { object: undefined, column: undefined, row: undefined };
  const layout = readBoardLayout(tiles.map((tile) => ({ ...homeless, ...tile })));
  return tiles.map(({ id: tile, objectId, size, preset }): JsonMap => {
    const { column, row } = layout.get(tile)!;
    return { id: tile, workspace_id: workspace, column, row, size, object_id: objectId, settings: { preset } };
  });
}
