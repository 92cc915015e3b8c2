import { isJsonMap, type JsonMap } from '../../src/core/json/json';
import { perAccount } from '../accounts';
import { foundOrRefused, pageOf, refuse } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { nextId, Picture, servePicture } from '../pictures';

const plan = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600" viewBox="0 0 800 600">
<rect width="800" height="600" fill="#f4f1ea"/><g fill="none" stroke="#5b5b5b" stroke-width="8">
<path d="M40 40h720v520H40zM400 40v300M400 420v140M40 340h220M340 340h420"/></g></svg>`;

interface Project {
  picture: Picture;
  image?: Blob;
}

/** Objects on a plan or a map. */
export function projects(cloud: Cloud) {
  const all = perAccount(({ home }) => {
    const ground = makeProject({ id: 1, name: 'Ground floor', type: 1, background: 'plan.svg', settings: {} });
    ground.image = new Blob([plan], { type: 'image/svg+xml' });
    const places: [number, number, number][] = [
      [33, 180, 170],
      [44, 560, 170],
      [610, 560, 460],
    ];
    places.forEach(([object_id, x, y], index) => {
      const name = String(home.objects.get(object_id)?.name);
      if (home.objects.has(object_id)) ground.picture.add('tiles', [{ id: index + 1, name, object_id, x, y }]);
    });
    return new Map([[1, ground]]);
  });
  const recordOf = ({ picture }: Project) => [...picture.records('projects').values()][0]!;
  const projectOf = ({ user, id }: Exchange) => foundOrRefused(all(user).get(id), 6005);

  servePicture(cloud, 'projects', ({ user, params }) => {
    const { shown, pagination } = pageOf([...all(user).values()].map(recordOf), params);
    const picture = new Picture(['projects'], () => ({ pagination }));
    picture.add('projects', shown);
    return picture;
  });
  servePicture(cloud, 'projects/:id', (exchange) => projectOf(exchange).picture);

  cloud.newCabinet('POST', 'projects', ({ user, params: { name, type } }) => {
    if (typeof name !== 'string' || !name.trim() || (type !== 1 && type !== 2)) return refuse(1001);
    const id = nextId(all(user).keys());
    all(user).set(id, makeProject({ id, name, type, settings: {} }));
    return { id };
  });
  cloud.newCabinet('DELETE', 'projects', ({ user, params: { ids } }) => {
    if (!Array.isArray(ids)) return refuse(1001);
    for (const id of ids) all(user).delete(Number(id));
    return {};
  });
  cloud.newCabinet('POST', 'projects/copy', ({ user, params }) => {
    const source = foundOrRefused(all(user).get(Number(params.id)), 6005);
    const id = nextId(all(user).keys());
    const copy = makeProject({ ...recordOf(source), id });
    copy.image = source.image;
    copy.picture.add(
      'tiles',
      [...source.picture.records('tiles').values()].map((tile) => ({ ...tile })),
    );
    all(user).set(id, copy);
    return { id };
  });
  cloud.newCabinet('PATCH', 'projects/:id', (exchange) => {
    projectOf(exchange).picture.change('projects', [{ ...exchange.params, id: exchange.id }]);
    return {};
  });

  cloud.newCabinet('POST', 'projects/:id', (exchange) => {
    const { picture } = projectOf(exchange);
    const { object_id, project_id, x, y } = exchange.params;
    if (typeof x !== 'number' || typeof y !== 'number' || (object_id === undefined) === (project_id === undefined))
      return refuse(1001);
    const id = nextId(picture.records('tiles').keys());
    picture.add('tiles', [{ ...exchange.params, id }]);
    return { id };
  });
  cloud.newCabinet('PATCH', 'projects/:id/:tile', (exchange) => {
    const { picture } = projectOf(exchange);
    const tile = Number(exchange.names.tile);
    const { x, y } = exchange.params;
    if (!picture.records('tiles').has(tile)) return refuse(6010);
    if (typeof x !== 'number' || typeof y !== 'number') return refuse(1001);
    picture.change('tiles', [{ id: tile, x, y }]);
    return {};
  });
  cloud.newCabinet('DELETE', 'projects/:id', (exchange) => {
    projectOf(exchange).picture.remove({ tiles: exchange.params.ids });
    return {};
  });

  cloud.newCabinet('GET', 'projects/:id/image', (exchange) => {
    const { image } = projectOf(exchange);
    return image ? new Response(image, { headers: { 'content-type': image.type } }) : refuse(6011, 404);
  });
  cloud.newCabinet(
    'PUT',
    'projects/:id/image',
    (exchange) => {
      if (!exchange.file?.size) return refuse(1001);
      const project = projectOf(exchange);
      project.image = exchange.file;
      const background = `plan-${Date.now()}.${exchange.file.type.split('/')[1]}`;
      project.picture.change('projects', [{ id: exchange.id, background }]);
      return undefined;
    },
    { file: true },
  );
  cloud.newCabinet('DELETE', 'projects/:id/file', (exchange) => {
    const project = projectOf(exchange);
    if (exchange.params.file_name !== recordOf(project).background) return refuse(6011, 404);
    project.image = undefined;
    project.picture.change('projects', [{ id: exchange.id, background: null }]);
    return {};
  });
}

function makeProject(record: JsonMap): Project {
  const picture = new Picture(['projects', 'tiles']);
  picture.add('projects', [{ ...record, settings: isJsonMap(record.settings) ? { ...record.settings } : {} }]);
  return { picture };
}
