import type { JsonMap } from '../src/core/json/json';
import type { Home } from './home';

const list = (value: unknown) => (value == null || value === '' ? [] : String(value).split(','));

/** The objects that a list's query asks for, in its order. */
export function selectObjects(home: Home, kind: 'devices' | 'programs', query: JsonMap): JsonMap[] {
  const text = String(query.text ?? '').toLowerCase();
  const statuses = list(query.state_statuses);
  const found = [...home.objects.values()].filter(
    (object) =>
      ((Number(object.type) >> 24) & 3) === (kind === 'devices' ? 1 : 2) &&
      String(object.name).toLowerCase().includes(text) &&
      (query.favorite == null || object.favorite) &&
      Boolean(object.hidden) === (query.hidden != null) &&
      (!statuses.length || statuses.includes(String(home.statusOf(object)))),
  );
  if (query.order_by === 'name') found.sort((a, b) => String(a.name).localeCompare(String(b.name)));
  else found.sort((a, b) => Number(a.order) - Number(b.order));
  return query.order === 'desc' ? found.toReversed() : found;
}
