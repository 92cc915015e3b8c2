import { overlap, type Placement, readBoardLayout, tileSpan } from '../../src/core/board/layout';
import type { JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { type Account, perAccount } from '../accounts';
import { allowOnly, idsIn, refuse } from '../answers';
import { catalog } from '../catalog';
import type { Cloud } from '../cloud';
import type { Home } from '../home';
import { nextId, LiveDocument, serveLiveDocument } from '../liveDocuments';
import { house, houseHeating } from '../sampleIds';

/** The workspaces of a new account, with the object and the preset of each tile. */
const sampleWorkspaces: [name: string, tiles: [object: number, preset: number][]][] = [
  [
    'Home',
    [
      [33, 1],
      [602, 1],
      [652, 1],
      [610, 1],
      [27, 1],
      [house, 1],
    ],
  ],
  [
    'Basement',
    [
      [houseHeating, 3],
      [620, 4],
      [304, 1],
      [44, 1],
      [615, 3],
      [630, 1],
      [660, 1],
    ],
  ],
];

const maxWorkspaces = 10;
const largestTileSize = 25;

const boards = perAccount(({ home }) => defaultBoard(home));

/** Adds the tiles that a system had in the old cabinet, on a workspace of their own. */
export function moveTiles(user: Account, system: number) {
  const board = boards(user);
  const id = nextId(board.records('workspaces').keys());
  const { home } = user;
  const ids = [...home.objects.values()]
    .filter((object) => object.system_id === system)
    .map((object) => Number(object.id));
  board.add('workspaces', [{ id, name: String(home.objects.get(system)?.name), order: id - 1 }]);
  board.add(
    'widgets',
    placeTiles(
      home,
      id,
      nextId(board.records('widgets').keys()),
      ids.map((object) => [object, 1]),
    ),
  );
}

/** The board's workspaces and tiles. */
export function board(cloud: Cloud) {
  serveLiveDocument(cloud, 'widgets', ({ user }) => boards(user));

  cloud.newCabinet('POST', 'widgets/workspaces', ({ user, params }) => {
    allowOnly(params, 'name', 'order');
    const { name, order } = params;
    const workspaces = boards(user).records('workspaces');
    if (typeof name !== 'string' || typeof order !== 'number') return refuse('invalidParameters');
    if (workspaces.size >= maxWorkspaces) return refuse('tooManyWorkspaces');
    const id = nextId(workspaces.keys());
    boards(user).add('workspaces', [{ id, name, order }]);
    return { id };
  });
  cloud.newCabinet('PATCH', 'widgets/workspaces/:id', ({ user, id, params }) => {
    allowOnly(params, 'name');
    const { name } = params;
    if (!boards(user).records('workspaces').has(id)) return refuse('workspaceNotFound');
    if (typeof name !== 'string' || !name.trim()) return refuse('invalidName');
    boards(user).change('workspaces', [{ id, name }]);
    return {};
  });
  cloud.newCabinet('DELETE', 'widgets/workspaces', ({ user, params }) => {
    allowOnly(params, 'ids');
    const ids = idsIn(params.ids);
    const tiles = [...boards(user).records('widgets').values()].filter((tile) =>
      ids.includes(Number(tile.workspace_id)),
    );
    boards(user).remove({ workspaces: ids, widgets: tiles.map(({ id }) => id!) });
    return {};
  });
  cloud.newCabinet('POST', 'widgets/one', ({ user, params }) => {
    const { workspace_id, column, row, size, object_id, settings, ...unknownParams } = params;
    const preset = readJsonPath(['preset'], settings, 'integer');
    if (Object.keys(unknownParams).length || preset === undefined || !isCell(params))
      return refuse('invalidParameters');
    if (!boards(user).records('workspaces').has(Number(workspace_id))) return refuse('workspaceNotFound');
    if (!user.home.objects.has(Number(object_id))) return refuse('objectNotFound');
    if (!Number.isInteger(size) || Number(size) < 1 || Number(size) > largestTileSize) return refuse('invalidTileSize');
    const id = nextId(boards(user).records('widgets').keys());
    const tile = { id, workspace_id, column, row, size, object_id, settings } as JsonMap;
    if (collides([tile], tilesOf(boards(user), workspace_id))) return refuse('placeTaken');
    boards(user).add('widgets', [tile]);
    return tile;
  });
  cloud.newCabinet('PATCH', 'widgets/positions', ({ user, params }) => {
    allowOnly(params, 'workspace_id', 'items');
    const { workspace_id, items } = params;
    if (!boards(user).records('workspaces').has(Number(workspace_id))) return refuse('workspaceNotFound');
    const isValid = (item: JsonMap) => isCell(item) && Object.keys(item).toSorted().join() === 'column,id,row';
    if (!Array.isArray(items) || !(items as JsonMap[]).every(isValid)) return refuse('invalidParameters');
    const cells = new Map((items as JsonMap[]).map(({ id, column, row }) => [id, { column, row } as JsonMap]));
    const tiles = tilesOf(boards(user), workspace_id);
    const moved = tiles.filter(({ id }) => cells.has(id)).map((tile) => ({ ...tile, ...cells.get(tile.id) }));
    const stayingTiles = tiles.filter(({ id }) => !cells.has(id));
    if (collides(moved, stayingTiles)) return refuse('placeTaken');
    boards(user).change(
      'widgets',
      moved.map(({ id, column, row }) => ({ id, column, row }) as JsonMap),
    );
    return {};
  });
  cloud.newCabinet('DELETE', 'widgets', ({ user, params }) => {
    allowOnly(params, 'ids');
    boards(user).remove({ widgets: idsIn(params.ids) });
    return {};
  });
}

const isCell = ({ column, row }: JsonMap) =>
  [column, row].every((place) => Number.isInteger(place) && Number(place) >= 0);

const tilesOf = (board: LiveDocument, workspace: unknown) =>
  [...board.records('widgets').values()].filter((tile) => tile.workspace_id === workspace);

const placementOf = ({ column, row, size }: JsonMap): Placement => ({
  column: Number(column),
  row: Number(row),
  ...tileSpan(Number(size)),
});

/** Whether any of the tiles would overlap another one, or one of those that stay in place. */
function collides(tiles: JsonMap[], staying: JsonMap[]): boolean {
  const takenPlacements = staying.map(placementOf);
  return tiles.map(placementOf).some((place) => {
    const isTaken = takenPlacements.some((other) => overlap(place, other));
    takenPlacements.push(place);
    return isTaken;
  });
}

function defaultBoard(home: Home): LiveDocument {
  const board = new LiveDocument(['workspaces', 'widgets'], () => ({ selected_workspace: 1 }));
  sampleWorkspaces.forEach(([name, sampleTiles], at) => {
    const id = at + 1;
    const tiles = sampleTiles.filter(([objectId]) => home.objects.has(objectId));
    // An empty home begins with one workspace.
    if (at > 0 && !tiles.length) return;
    board.add('workspaces', [{ id, name, order: at }]);
    board.add('widgets', placeTiles(home, id, nextId(board.records('widgets').keys()), tiles));
  });
  return board;
}

/** Places tiles where the app itself would. */
function placeTiles(home: Home, workspace: number, firstId: number, tilePresets: [object: number, preset: number][]) {
  const tiles = tilePresets.map(([objectId, preset], place) => {
    const presets = catalog.widgetOf(Number(home.objects.get(objectId)?.type))?.presets ?? [];
    const size = presets.find((known) => known.id === preset)!.size;
    return { id: firstId + place, workspaceId: workspace, objectId, size, preset };
  });
  const unplaced = { object: undefined, column: undefined, row: undefined };
  const layout = readBoardLayout(tiles.map((tile) => ({ ...unplaced, ...tile })));
  return tiles.map(({ id: tile, objectId, size, preset }): JsonMap => {
    const { column, row } = layout.get(tile)!;
    return { id: tile, workspace_id: workspace, column, row, size, object_id: objectId, settings: { preset } };
  });
}
