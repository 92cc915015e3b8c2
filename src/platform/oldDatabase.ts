import type { Database } from 'sql.js';
import type { Files } from './files';

export type OldTable = 'settings' | 'users' | 'filters' | 'object_chart_options' | 'cameras' | 'camera_channel_names';

export type OldRow = Record<string, string | number | Uint8Array | null>;

/** The database file that the app's oldest version left behind. It is never written. */
export interface OldDatabase {
  /** All rows in their order; undefined when there is no such file. Fails for a missing table or a broken file. */
  readRows(table: OldTable): Promise<OldRow[] | undefined>;
  /** Deletes the file. */
  remove(): Promise<void>;
}

/** Without tables there is no file. */
export function memoryOldDatabase(tables?: Partial<Record<OldTable, OldRow[]>>): OldDatabase {
  let left = tables;
  return {
    async readRows(table) {
      if (left && !left[table]) throw new Error(`no such table: ${table}`);
      return left?.[table];
    },
    async remove() {
      left = undefined;
    },
  };
}

/** Reads the file in the page itself; the reader's code is loaded only when there is a file. */
export function databaseIn(files: Files): OldDatabase {
  const name = 'qelvo_database.db';
  let opened: Promise<Database | undefined> | undefined;

  async function open(): Promise<Database | undefined> {
    const file = await files.read(name);
    if (!file) return undefined;
    const [{ default: loadReader }, { default: wasm }] = await Promise.all([
      import('sql.js'),
      import('sql.js/dist/sql-wasm.wasm?url'),
    ]);
    const reader = await loadReader({ locateFile: () => wasm });
    return new reader.Database(new Uint8Array(await file.arrayBuffer()));
  }

  return {
    async readRows(table) {
      const database = await (opened ??= open());
      if (!database) return undefined;
      const statement = database.prepare(`SELECT * FROM ${table}`);
      const rows: OldRow[] = [];
      while (statement.step()) rows.push(statement.getAsObject());
      statement.free();
      return rows;
    },
    async remove() {
      opened = undefined;
      await files.remove(name);
    },
  };
}
