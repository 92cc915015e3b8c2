import { foundOrRefused, refuse } from '../answers';
import { nameFor } from '../catalog';
import type { Cloud, Exchange } from '../cloud';
import { type FileKind, filesOf } from '../deviceFiles';
import { offeredUpdate, uploaded } from '../furniture/controllers';

const newController = 0x1001006;
/** Serial numbers on the sticker have no letters that look like others; older controllers have an IMEI. */
const onSticker = /^([\dA-HJ-NP-TW-Z]{4}-){2}[\dA-HJ-NP-TW-Z]{4}$|^\d{15}$/;

/** Adds controllers by serial number, and serves their backups and the photos of cameras. */
export function controllers(cloud: Cloud) {
  cloud.newCabinet('POST', 'devices/add_system', ({ user, params: { serial_number: serial, ...others } }) => {
    if (Object.keys(others).length) return refuse(1001);
    if (typeof serial !== 'string' || !onSticker.test(serial)) return refuse(5007);
    const owner = cloud.accounts.find(({ home }) =>
      [...home.objects.values()].some((object) => object.serial_number === serial && !home.ownerOf(object)),
    );
    if (owner) return refuse(owner === user ? 5005 : 5006);
    const { home } = user;
    // Shared objects keep their ids in other homes, so new ids must be free in all homes.
    const last = Math.max(0, ...cloud.accounts.flatMap((account) => [...account.home.objects.keys()]));
    const id = 1000 * (Math.floor(last / 1000) + 1);
    home.put(id, newController, `${nameFor(newController, home.language)} 4.0`, id, {
      serial_number: serial,
      connection: { port: 12, address: 1 },
      'state.status': 21,
      versions: { main: { software: '4.0.2', update: offeredUpdate } },
    });
    return {};
  });

  for (const kind of ['backups', 'photos'] as const) {
    const fileOf = (exchange: Exchange) =>
      foundOrRefused(
        filesFor(exchange, kind).find(({ id }) => id === Number(exchange.names.file)),
        6011,
      );
    cloud.newCabinet('GET', `devices/:id/${kind}`, (exchange) => ({
      [kind]: filesFor(exchange, kind).map(({ id, name, created_at }) => ({ id, name, created_at })),
    }));
    cloud.newCabinet('GET', `devices/:id/${kind}/:file`, (exchange) => {
      const type = kind === 'photos' ? 'image/jpeg' : 'application/octet-stream';
      return new Response(fileOf(exchange).bytes, { headers: { 'content-type': type } });
    });
    cloud.newCabinet('DELETE', `devices/:id/${kind}/:file`, (exchange) => {
      const files = filesFor(exchange, kind);
      files.splice(files.indexOf(fileOf(exchange)), 1);
      return {};
    });
  }

  cloud.newCabinet(
    'POST',
    'devices/:id/restore_upload',
    (exchange) => {
      const { user, id, file } = exchange;
      filesFor(exchange, 'backups');
      if (!file?.size || !(file instanceof File) || !/\.bin$/i.test(file.name)) return refuse(1001);
      return user.home.runCommand({ objectId: id, code: 33, payload: { [uploaded]: file.size } });
    },
    { file: true },
  );
}

function filesFor({ user: { home }, id }: Exchange, kind: FileKind) {
  foundOrRefused(home.objects.get(id), 5011);
  return filesOf(home, kind, id);
}
