import { perAccount } from '../accounts';
import { malformed, notFound, refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { getOrCreate } from '../getOrCreate';
import { clockOffset } from '../oldHome';

interface Backup {
  backup_id: number;
  comment: string;
  created_at: string;
}

const workTime = 6000;
const day = 24 * 3_600_000;
const whenText = (time = Date.now()) => new Date(time + clockOffset).toISOString().slice(0, 19).replace('T', ' ');

/** The backups of old controllers. A new one takes some seconds, during which the status reports it. */
export function oldBackups(cloud: Cloud) {
  let count = 0;
  const make = (comment: string, age = 0): Backup => ({
    backup_id: ++count,
    comment,
    created_at: whenText(Date.now() - age),
  });
  const all = perAccount(({ oldHome }) => {
    const found = new Map<
      number,
      { backups: Backup[]; status?: { status: string; comment: string; updated_at: string } }
    >();
    const of = (id: unknown) => {
      if (oldHome.objects.get(Number(id))?.json.id_system !== Number(id)) throw refuseOld(notFound);
      return getOrCreate(found, Number(id), () => ({ backups: [] }));
    };
    if (oldHome.objects.has(3012)) of(3012).backups.push(make('Before the new boiler', 5 * day), make('', 40 * day));
    return { of, every: () => [...found.values()].flatMap(({ backups }) => backups) };
  });

  const path = 'v1/system_backups/backup';
  cloud.oldCabinet(`GET ${path}`, ['object_id'], ({ user, params }) => {
    const { backups, status } = all(user).of(params.object_id);
    return { backups: backups.map((backup) => ({ ...backup })), status };
  });
  cloud.oldCabinet(`POST ${path}`, ['object_id'], ({ user, params }) => {
    const kept = all(user).of(params.object_id);
    const tell = (status: string, comment: string) => (kept.status = { status, comment, updated_at: whenText() });
    tell('backup_in_progress', 'The controller is sending its settings');
    setTimeout(() => {
      kept.backups.unshift(make('On request'));
      tell('backup_done', '');
    }, workTime);
    return {};
  });
  cloud.oldCabinet(
    `DELETE ${path}`,
    ['object_id', 'backup_ids'],
    ({ user, params: { object_id, backup_ids: ids } }) => {
      const kept = all(user).of(object_id);
      if (!Array.isArray(ids) || !ids.length || !ids.every(Number.isInteger)) return refuseOld(malformed);
      if (!ids.every((id) => kept.backups.some((backup) => backup.backup_id === id))) return refuseOld(notFound);
      kept.backups = kept.backups.filter(({ backup_id: id }) => !ids.includes(id));
      return {};
    },
  );
  cloud.oldCabinet(`POST ${path}/:id`, [], ({ user, id }) =>
    all(user)
      .every()
      .some((backup) => backup.backup_id === id)
      ? {}
      : refuseOld(notFound),
  );
  cloud.oldCabinet(`GET ${path}/:id`, ['null'], ({ user, id }) =>
    all(user)
      .every()
      .some((backup) => backup.backup_id === id)
      ? { filepath: `system_backups/settings-${id}.bin` }
      : refuseOld(notFound),
  );
  cloud.oldCabinet(
    `POST ${path}/personal`,
    ['object_id'],
    ({ user, params, file }) => {
      const kept = all(user).of(params.object_id);
      const isSent = file instanceof File && file.name === 'file.bin' && file.type === 'application/octet-stream';
      if (!isSent || !file.size) return refuseOld(malformed);
      kept.backups.unshift(make('From a file'));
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
