import type { SQLiteDBConnection } from '@capacitor-community/sqlite';
import type { OldDatabase } from './oldDatabase';
import { deletePhoneFile } from './phoneFiles';

interface OpenDatabase {
  path: string;
  connection: SQLiteDBConnection;
}

/** Lazy-loads the plug-in, which is needed only until the old data has been copied. */
async function open(): Promise<OpenDatabase | undefined> {
  const { CapacitorSQLite, SQLiteConnection } = await import('@capacitor-community/sqlite');
  const sqlite = new SQLiteConnection(CapacitorSQLite);
  const { path } = await sqlite.getNCDatabasePath('default', 'qelvo_database.db');
  if (!path || !(await sqlite.isNCDatabase(path)).result) return undefined;
  const connection = await sqlite.createNCConnection(path, 1);
  await connection.open();
  return { path, connection };
}

export function phoneOldDatabase(): OldDatabase {
  let opened: Promise<OpenDatabase | undefined> | undefined;
  return {
    async readRows(table) {
      const database = await (opened ??= open());
      return (await database?.connection.query(`SELECT * FROM ${table}`))?.values;
    },
    async remove() {
      const database = await (opened ??= open());
      opened = undefined;
      if (!database) return;
      await database.connection.close();
      for (const part of ['-wal', '-shm', '-journal', '']) await deletePhoneFile(`file://${database.path}${part}`);
    },
  };
}
