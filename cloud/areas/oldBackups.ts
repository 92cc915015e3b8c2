import type { Json } from '../../src/core/json/json';
import { type Account, perAccount } from '../accounts';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { getOrCreate } from '../getOrCreate';
import { clockOffset } from '../oldHome';
import { cottage } from '../sampleIds';

interface Backup {
  backup_id: number;
  comment: string;
  created_at: string;
}
interface SystemBackups {
  backups: Backup[];
  /** How the last request for a backup goes on. */
  status?: { status: string; comment: string; updated_at: string };
}

const backupTime = 6000;
const day = 24 * 3_600_000;
const dateText = (time = Date.now()) => new Date(time + clockOffset).toISOString().slice(0, 19).replace('T', ' ');

/** The backups of old controllers. A new one takes some seconds, during which the status reports it. */
export function oldBackups(cloud: Cloud) {
  let count = 0;
  const createBackup = (comment: string, age = 0): Backup => ({
    backup_id: ++count,
    comment,
    created_at: dateText(Date.now() - age),
  });
  const backupsBySystem = perAccount(({ oldHome }) => {
    const samples = new Map<number, SystemBackups>();
    if (oldHome.objects.has(cottage))
      samples.set(cottage, { backups: [createBackup('Before the new boiler', 5 * day), createBackup('', 40 * day)] });
    return samples;
  });
  const backupsOf = (user: Account, system: Json | undefined): SystemBackups => {
    const id = Number(system);
    const userBackups = backupsBySystem(user);
    if (user.oldHome.objects.get(id)?.json.id_system !== id) throw refuseOld('notFound');
    return getOrCreate(userBackups, id, () => ({ backups: [] }));
  };
  const hasBackup = (user: Account, id: number) =>
    [...backupsBySystem(user).values()].some(({ backups }) => backups.some((backup) => backup.backup_id === id));

  const path = 'v1/system_backups/backup';
  cloud.oldCabinet(`GET ${path}`, ['object_id'], ({ user, params }) => {
    const { backups, status } = backupsOf(user, params.object_id);
    return { backups: backups.map((backup) => ({ ...backup })), status };
  });
  cloud.oldCabinet(`POST ${path}`, ['object_id'], ({ user, params }) => {
    const systemBackups = backupsOf(user, params.object_id);
    const setStatus = (status: string, comment: string) =>
      (systemBackups.status = { status, comment, updated_at: dateText() });
    setStatus('backup_in_progress', 'The controller is sending its settings');
    setTimeout(() => {
      systemBackups.backups.unshift(createBackup('On request'));
      setStatus('backup_done', '');
    }, backupTime);
    return {};
  });
  cloud.oldCabinet(
    `DELETE ${path}`,
    ['object_id', 'backup_ids'],
    ({ user, params: { object_id, backup_ids: ids } }) => {
      const systemBackups = backupsOf(user, object_id);
      if (!Array.isArray(ids) || !ids.length || !ids.every(Number.isInteger)) return refuseOld('malformed');
      if (!ids.every((id) => systemBackups.backups.some((backup) => backup.backup_id === id)))
        return refuseOld('notFound');
      systemBackups.backups = systemBackups.backups.filter(({ backup_id: id }) => !ids.includes(id));
      return {};
    },
  );
  cloud.oldCabinet(`POST ${path}/:id`, [], ({ user, id }) => (hasBackup(user, id) ? {} : refuseOld('notFound')));
  cloud.oldCabinet(`GET ${path}/:id`, ['null'], ({ user, id }) =>
    hasBackup(user, id) ? { filepath: `system_backups/settings-${id}.bin` } : refuseOld('notFound'),
  );
  cloud.oldCabinet(
    `POST ${path}/personal`,
    ['object_id'],
    ({ user, params, file }) => {
      const systemBackups = backupsOf(user, params.object_id);
      const isBackupFile = file instanceof File && file.name === 'file.bin' && file.type === 'application/octet-stream';
      if (!isBackupFile || !file.size) return refuseOld('malformed');
      systemBackups.backups.unshift(createBackup('From a file'));
      return {};
    },
    { file: true },
  );
  cloud.file('uploads/system_backups/:name', ({ names }) => {
    const id = Number(/^settings-(\d+)\.bin$/.exec(names.name ?? '')?.[1] ?? 0);
    if (!id || id > count) return new Response('Not found', { status: 404 });
    const bytes = Uint8Array.from({ length: 4096 }, (_, at) => (at * id) % 251);
    return new Response(bytes, { headers: { 'content-type': 'application/octet-stream' } });
  });
}
