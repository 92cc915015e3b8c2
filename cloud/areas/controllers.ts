/*
 * Adds a controller to an account by its serial number and serves the files kept for objects.
 * Adding checks the serial first, then puts one object into the user's home under an id that is
 * free in the homes of all accounts. The routes for backups and photos come from one loop and
 * differ only in file kind and content type. They reach their files through filesOfObject, which
 * also checks that the object exists.
 */
import { updating } from '../../src/core/model/systemStatus';
import { requireFound, refuse } from '../answers';
import { nameFor } from '../catalog';
import type { Cloud, Exchange } from '../cloud';
import { commandCodes } from '../codes';
import { type FileKind, filesOf } from '../deviceFiles';
import { offeredUpdate, uploadedSize } from '../fixtures/controllers';

const newControllerType = 0x1001006;
/** Serial numbers on the sticker have no letters that look like others; older controllers have an IMEI. */
const serialNumberPattern = /^([\dA-HJ-NP-TW-Z]{4}-){2}[\dA-HJ-NP-TW-Z]{4}$|^\d{15}$/;

/** Adds controllers by serial number, and serves their backups and the photos of cameras. */
export function controllers(cloud: Cloud) {
  cloud.newCabinet('POST', 'devices/add_system', ({ user, params: { serial_number: serial, ...unknownParams } }) => {
    if (Object.keys(unknownParams).length) return refuse('invalidParameters');
    if (typeof serial !== 'string' || !serialNumberPattern.test(serial)) return refuse('invalidSerialNumber');
    // Objects for which home.ownerOf finds an owner don't count, so a home that merely has a
    // shared copy of the controller is passed over.
    const owner = cloud.accounts.find(({ home }) =>
      [...home.objects.values()].some((object) => object.serial_number === serial && !home.ownerOf(object)),
    );
    if (owner) return refuse(owner === user ? 'ownSystem' : 'systemOfAnotherUser');
    const { home } = user;
    // Shared objects keep their ids in other homes, so new ids must be free in all homes.
    const lastId = Math.max(0, ...cloud.accounts.flatMap((account) => [...account.home.objects.keys()]));
    // Goes to the next full thousand above the highest id: 2345 gives 3000, 3000 itself gives
    // 4000, and without objects the 0 above gives 1000.
    const id = 1000 * (Math.floor(lastId / 1000) + 1);
    home.put(id, newControllerType, `${nameFor(newControllerType, home.language)} 4.0`, id, {
      serial_number: serial,
      connection: { port: 12, address: 1 },
      'state.status': updating,
      versions: { main: { software: '4.0.2', update: offeredUpdate } },
    });
    return {};
  });

  for (const kind of ['backups', 'photos'] as const) {
    const fileOf = (exchange: Exchange) =>
      requireFound(
        filesOfObject(exchange, kind).find(({ id }) => id === Number(exchange.names.file)),
        'fileNotFound',
      );
    cloud.newCabinet('GET', `devices/:id/${kind}`, (exchange) => ({
      [kind]: filesOfObject(exchange, kind).map(({ id, name, created_at }) => ({ id, name, created_at })),
    }));
    cloud.newCabinet('GET', `devices/:id/${kind}/:file`, (exchange) => {
      const type = kind === 'photos' ? 'image/jpeg' : 'application/octet-stream';
      return new Response(fileOf(exchange).bytes, { headers: { 'content-type': type } });
    });
    cloud.newCabinet('DELETE', `devices/:id/${kind}/:file`, (exchange) => {
      const files = filesOfObject(exchange, kind);
      // Removes the file in place, so filesOf must hand out its stored array and not a copy. A
      // missing file is refused by fileOf before the splice, where an index of -1 would remove the
      // last file.
      files.splice(files.indexOf(fileOf(exchange)), 1);
      return {};
    });
  }

  cloud.newCabinet(
    'POST',
    'devices/:id/restore_upload',
    (exchange) => {
      const { user, id, file } = exchange;
      // Called for its check of the object alone; the list of backups isn't used.
      filesOfObject(exchange, 'backups');
      if (!file?.size || !(file instanceof File) || !/\.bin$/i.test(file.name)) return refuse('invalidParameters');
      return user.home.runCommand({
        objectId: id,
        code: commandCodes.restoreBackup,
        payload: { [uploadedSize]: file.size },
      });
    },
    { file: true },
  );
}

function filesOfObject({ user: { home }, id }: Exchange, kind: FileKind) {
  requireFound(home.objects.get(id), 'objectNotFound');
  return filesOf(home, kind, id);
}
