export type OldTable = 'settings' | 'users' | 'filters' | 'object_chart_options' | 'cameras' | 'camera_channel_names';

export type OldRow = Record<string, string | number | Uint8Array | null>;

/** The database file that the app's oldest version left behind. It is never written. */
export interface OldDatabase {
  /** All rows in their order; undefined if there is no such file. Fails for a missing table or a broken file. */
  readRows(table: OldTable): Promise<OldRow[] | undefined>;
  /** Deletes the file. */
  remove(): Promise<void>;
}

/** Without `tables` there is no file, as in every browser. */
export function memoryOldDatabase(tables?: Partial<Record<OldTable, OldRow[]>>): OldDatabase {
  let remainingTables = tables;
  return {
    async readRows(table) {
      if (remainingTables && !remainingTables[table]) throw new Error(`no such table: ${table}`);
      return remainingTables?.[table];
    },
    async remove() {
      remainingTables = undefined;
    },
  };
}
