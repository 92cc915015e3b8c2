import type { JsonMap } from '../../src/core/json/json';
import { perAccount } from '../accounts';
import { refuse } from '../answers';
import { catalog } from '../catalog';
import type { Cloud } from '../cloud';
import type { Home } from '../home';
import { nextId, Picture, servePicture } from '../pictures';

/** The tiles that a new account finds on its board, two and two. */
const shownFirst = [33, 602, 652, 610, 27, 412];

/** The board of tiles, on one or more desktops. */
export function board(cloud: Cloud) {
  const boards = perAccount(({ home }) => furnishedBoard(home));
  servePicture(cloud, 'widgets', ({ user }) => boards(user));

  cloud.newCabinet('POST', 'widgets/workspaces', ({ user, params: { name, order } }) => {
    if (typeof name !== 'string' || typeof order !== 'number') return refuse(1001);
    const id = nextId(boards(user).records('workspaces').keys());
    boards(user).add('workspaces', [{ id, name, order }]);
    return { id };
  });
  cloud.newCabinet('PATCH', 'widgets/workspaces/:id', ({ user, id, params: { name } }) => {
    if (!boards(user).records('workspaces').has(id)) return refuse(6006);
    if (typeof name !== 'string' || !name.trim()) return refuse(1007);
    boards(user).change('workspaces', [{ id, name }]);
    return {};
  });
  cloud.newCabinet('DELETE', 'widgets/workspaces', ({ user, params: { ids } }) => {
    const gone = new Set(Array.isArray(ids) ? ids : []);
    const tiles = [...boards(user).records('widgets').values()].filter((tile) => gone.has(tile.workspace_id!));
    boards(user).remove(
      'widgets',
      tiles.map(({ id }) => id!),
    );
    boards(user).remove('workspaces', ids);
    return {};
  });
  cloud.newCabinet('POST', 'widgets/one', ({ user, params }) => {
    const { workspace_id, column, row, size, object_id, settings, ...others } = params;
    if (Object.keys(others).length || !settings) return refuse(1001);
    if (!boards(user).records('workspaces').has(Number(workspace_id))) return refuse(6006);
    if (!user.home.objects.has(Number(object_id))) return refuse(5011);
    if (!Number.isInteger(size) || Number(size) < 1 || Number(size) > 25) return refuse(6007);
    const id = nextId(boards(user).records('widgets').keys());
    const tile: JsonMap = { id, workspace_id, column, row, size, object_id, settings } as JsonMap;
    boards(user).add('widgets', [tile]);
    return tile;
  });
  cloud.newCabinet('PATCH', 'widgets/positions', ({ user, params: { workspace_id, items } }) => {
    if (!boards(user).records('workspaces').has(Number(workspace_id))) return refuse(6006);
    if (!Array.isArray(items)) return refuse(1001);
    boards(user).change(
      'widgets',
      (items as JsonMap[]).map(({ id, column, row }) => ({ id, column, row }) as JsonMap),
    );
    return {};
  });
  cloud.newCabinet('DELETE', 'widgets', ({ user, params: { ids } }) => {
    if (!Array.isArray(ids)) return refuse(1001);
    boards(user).remove('widgets', ids);
    return {};
  });
}

function furnishedBoard(home: Home): Picture {
  const picture = new Picture(['workspaces', 'widgets'], () => ({ selected_workspace: 1 }));
  picture.add('workspaces', [{ id: 1, name: 'Home', order: 0 }]);
  /** How far the left and the right column are filled. */
  const filled: [number, number] = [0, 0];
  shownFirst.forEach((object_id, index) => {
    const preset = catalog.widgetOf(Number(home.objects.get(object_id)?.type))?.presets[0];
    if (!preset) return;
    const isWide = preset.size > 5;
    const column = !isWide && filled[1] < filled[0] ? 1 : 0;
    const row = isWide ? Math.max(...filled) : filled[column];
    const end = row + ((preset.size - 1) % 5) + 1;
    if (isWide) filled.fill(end);
    else filled[column] = end;
    const settings = { preset: preset.id };
    picture.add('widgets', [{ id: index + 1, workspace_id: 1, column, row, size: preset.size, object_id, settings }]);
  });
  return picture;
}
