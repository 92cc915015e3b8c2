/*
 * Lists, marks and orders the favourites of the old cabinet. The mark is a field of an object's
 * record, while the order is kept apart in favouriteOrder, so the two can differ. The list filters
 * by the mark and takes no more than places from the order.
 */
import type { JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { groups } from '../oldHome';

const isFavourite = (record: JsonMap) => valueIn(record, 'lk.favorite') === 1;

/** The old cabinet's favourites, the tiles of its first page. */
export function favourites(cloud: Cloud) {
  cloud.oldCabinet('objects/list_favorite_objects', ({ user: { oldHome }, params }) => {
    // Favourites missing from the order share the place after it: with the order [7, 3], id 7 gets
    // 0, id 3 gets 1 and id 9 gets 2.
    const positions = new Map(oldHome.favouriteOrder.map((id, place) => [id, place]));
    return oldHome.list(params, isFavourite, ({ id }) => positions.get(Number(id)) ?? positions.size);
  });
  for (const [path, mark] of [
    ['add_favorite_objects', 1],
    ['delete_favorite_objects', 0],
  ] as const)
    cloud.oldCabinet(`objects/${path}`, ['id_objects'], ({ user, params: { id_objects: ids } }) => {
      if (!Array.isArray(ids) || !ids.every((id) => typeof id === 'string')) return refuseOld('malformed');
      // The whole list is checked before the loop sets a mark, so one unknown id leaves the others
      // unchanged.
      if (!ids.every((id) => user.oldHome.objects.has(Number(id)))) return refuseOld('notFound');
      for (const id of ids) user.oldHome.set(Number(id), 'lk.favorite', mark);
      return {};
    });
  cloud.oldCabinet(
    'objects/change_sort_number_favorite_object',
    ['new_sort_order'],
    ({ user, params: { new_sort_order: order } }) => {
      const { oldHome } = user;
      if (!Array.isArray(order) || !order.every(Number.isInteger)) return refuseOld('malformed');
      // An unknown id is read as an empty record and so refused like an object that isn't a
      // favourite.
      if (!order.every((id) => isFavourite(oldHome.objects.get(Number(id))?.json ?? {}))) return refuseOld('notFound');
      oldHome.favouriteOrder = order.map(Number);
      return {};
    },
  );

  cloud.oldCabinet('objects/list_objects_for_add_to_favorites', ({ user, params }) =>
    user.oldHome.list(
      params,
      (record, group) => !isFavourite(record) && (group === groups.system || group === groups.device),
    ),
  );
  cloud.oldCabinet('objects/list_programs_for_add_to_favorite', ({ user, params }) =>
    user.oldHome.list(params, (record, group) => !isFavourite(record) && group === groups.programme),
  );
}
