import { uniqueNames } from '../../texts/uniqueNames';
import type { ObjectRecord } from './records/objectRecord';
import type { SystemRecord } from './records/systems';

/** Display names of the objects' controllers, by controller id. */
export function controllerNamesOf(records: readonly ObjectRecord[]): ReadonlyMap<number | undefined, string> {
  const named = records.filter(({ systemName }) => systemName);
  const systems = [...new Map(named.map((record) => [record.systemId, record])).values()];
  const names = uniqueNames(
    systems,
    ({ systemName = '' }) => systemName,
    ({ systemIdent }) => systemIdent,
  );
  return new Map(systems.map(({ systemId }, at) => [systemId, names[at]!]));
}

/** The name of each controller, in the order given. */
export const controllerTitles = (systems: readonly SystemRecord[]): string[] =>
  uniqueNames(
    systems,
    ({ name }) => name,
    ({ ident }) => ident,
  );
