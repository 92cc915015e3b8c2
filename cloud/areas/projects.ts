import { isJsonMap, type JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { type Account, perAccount } from '../accounts';
import { allowOnly, type AnswerMap, idsIn, requireFound, pageOf, refuse } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import type { Home } from '../home';
import { nextId, LiveDocument, serveLiveDocument } from '../liveDocuments';
import { plan } from '../plans';
import { garage, house } from '../sampleIds';

interface Project {
  picture: LiveDocument;
  image?: Blob;
}

const projectsById = perAccount(
  ({ home }) => {
    const ground = makeProject({ id: 1, name: 'Ground floor', type: 1, background: 'plan.svg', settings: {} });
    ground.image = new Blob([plan], { type: 'image/svg+xml' });
    addObjects(ground, home, [
      [33, 180, 170],
      [44, 560, 170],
      [610, 560, 460],
    ]);
    const hasLocation = (id: number) =>
      readJsonPath(['settings', 'location', 'latitude'], home.objects.get(id), 'number') !== undefined;
    if (!hasLocation(house) || !hasLocation(garage)) return new Map([[1, ground]]);

    const map = makeProject({ id: 2, name: 'Our places', type: 2, settings: { names: true, contrast: 1 } });
    addObjects(map, home, [
      [house, 37.6173, 55.7558],
      [garage, 37.6231, 55.7539],
    ]);
    addNested(map, ground, { id: 3, name: 'Ground floor', x: 37.6152, y: 55.7546 });
    return new Map([
      [1, ground],
      [2, map],
    ]);
  },
  () => new Map(),
);

/** Adds the project that a system had in the old cabinet. */
export function moveProject(user: Account, system: number) {
  const { objects } = user.home;
  const id = nextId(projectsById(user).keys());
  const project = makeProject({
    id,
    name: String(objects.get(system)?.name),
    type: 1,
    background: 'plan.svg',
    settings: {},
  });
  project.image = new Blob([plan], { type: 'image/svg+xml' });
  const devices = [...objects.values()].filter((object) => object.parent_id === system);
  project.picture.add(
    'tiles',
    devices.map((object, at) => ({ id: at + 1, name: object.name!, object_id: object.id!, x: 160 + 110 * at, y: 200 })),
  );
  projectsById(user).set(id, project);
}

/** Projects, which show objects on a plan or a map. */
export function projects(cloud: Cloud) {
  const projectOf = ({ user, id }: Exchange) => requireFound(projectsById(user).get(id), 'projectNotFound');

  serveLiveDocument(cloud, 'projects', ({ user, params }) => {
    const { pageItems, pagination } = pageOf([...projectsById(user).values()].map(recordOf), params);
    const picture = new LiveDocument(['projects'], () => ({ pagination }));
    picture.add('projects', pageItems);
    return picture;
  });
  serveLiveDocument(
    cloud,
    'projects/:id',
    (exchange) => projectOf(exchange).picture,
    (type, body, picture) => (isMap(picture) ? asProjectMoves(type, body) : body),
  );

  cloud.newCabinet('POST', 'projects', ({ user, params }) => {
    allowOnly(params, 'name', 'type');
    const { name, type } = params;
    if (typeof name !== 'string' || !name.trim() || (type !== 1 && type !== 2)) return refuse('invalidParameters');
    const id = nextId(projectsById(user).keys());
    projectsById(user).set(id, makeProject({ id, name, type, settings: {} }));
    return { id };
  });
  cloud.newCabinet('DELETE', 'projects', ({ user, params }) => {
    allowOnly(params, 'ids');
    for (const id of idsIn(params.ids)) projectsById(user).delete(id);
    return {};
  });
  cloud.newCabinet('POST', 'projects/copy', ({ user, params }) => {
    allowOnly(params, 'id');
    const source = requireFound(projectsById(user).get(Number(params.id)), 'projectNotFound');
    const id = nextId(projectsById(user).keys());
    const copy = makeProject({ ...recordOf(source), id });
    copy.image = source.image;
    copy.picture.add(
      'tiles',
      [...source.picture.records('tiles').values()].map((tile) => ({ ...tile })),
    );
    projectsById(user).set(id, copy);
    return { id };
  });
  cloud.newCabinet('PATCH', 'projects/:id', (exchange) => {
    const project = projectOf(exchange);
    const { name, type, settings, zoom, ...unknownParams } = exchange.params;
    if (Object.keys(unknownParams).length) return refuse('invalidParameters');
    if (zoom !== undefined) {
      if (Object.keys(exchange.params).length !== 1 || !isJsonMap(zoom)) return refuse('invalidParameters');
      project.picture.change('projects', [{ id: exchange.id, zoom }]);
      return {};
    }
    if (typeof name !== 'string' || !name.trim()) return refuse('invalidName');
    if ((type !== 1 && type !== 2) || !isJsonMap(settings)) return refuse('invalidParameters');
    project.picture.change('projects', [{ id: exchange.id, name, type, settings }]);
    return {};
  });

  cloud.newCabinet('POST', 'projects/:id', (exchange) => {
    const project = projectOf(exchange);
    const { name, object_id, project_id, x, y, ...unknownParams } = exchange.params;
    const isPlaced = typeof x === 'number' && typeof y === 'number';
    if (typeof name !== 'string' || !isPlaced || Object.keys(unknownParams).length) return refuse('invalidParameters');
    if ((object_id === undefined) === (project_id === undefined)) return refuse('invalidParameters');
    const id = nextId(project.picture.records('tiles').keys());
    if (object_id !== undefined) {
      if (!exchange.user.home.objects.has(Number(object_id))) return refuse('objectNotFound');
      project.picture.add('tiles', [{ id, name, object_id, x, y }]);
    } else {
      const nested = requireFound(projectsById(exchange.user).get(Number(project_id)), 'projectNotFound');
      if (nested === project) return refuse('projectNotFound');
      addNested(project, nested, { id, name, x, y });
    }
    return { id };
  });
  cloud.newCabinet('PATCH', 'projects/:id/:tile', (exchange) => {
    const { picture } = projectOf(exchange);
    const tile = Number(exchange.names.tile);
    allowOnly(exchange.params, 'x', 'y');
    const { x, y } = exchange.params;
    if (!picture.records('tiles').has(tile)) return refuse('projectElementNotFound');
    if (typeof x !== 'number' || typeof y !== 'number') return refuse('invalidParameters');
    picture.change('tiles', [{ id: tile, x, y }]);
    return {};
  });
  cloud.newCabinet('DELETE', 'projects/:id', (exchange) => {
    allowOnly(exchange.params, 'ids');
    projectOf(exchange).picture.remove({ tiles: idsIn(exchange.params.ids) });
    return {};
  });

  cloud.newCabinet('GET', 'projects/:id/image', (exchange) => {
    const { image } = projectOf(exchange);
    return image ? new Response(image, { headers: { 'content-type': image.type } }) : refuse('fileNotFound', 404);
  });
  cloud.newCabinet(
    'PUT',
    'projects/:id/image',
    (exchange) => {
      if (!exchange.file?.size) return refuse('invalidParameters');
      const project = projectOf(exchange);
      project.image = exchange.file;
      // A new image of the same type gets the same name
      const background = `plan.${/\w+/.exec(exchange.file.type.split('/')[1] ?? '')?.[0] ?? 'png'}`;
      project.picture.change('projects', [{ id: exchange.id, background }]);
      return undefined;
    },
    { file: true },
  );
  cloud.newCabinet('DELETE', 'projects/:id/file', (exchange) => {
    const project = projectOf(exchange);
    if (exchange.params.file_name !== recordOf(project).background) return refuse('fileNotFound', 404);
    project.image = undefined;
    project.picture.change('projects', [{ id: exchange.id, background: null }]);
    return {};
  });
}

function makeProject(record: JsonMap): Project {
  const picture = new LiveDocument(['projects', 'tiles']);
  picture.add('projects', [{ ...record, settings: isJsonMap(record.settings) ? { ...record.settings } : {} }]);
  return { picture };
}

const recordOf = ({ picture }: Pick<Project, 'picture'>) => [...picture.records('projects').values()][0]!;
const isMap = (picture: LiveDocument) => recordOf({ picture }).type === 2;

/** Adds a tile for each of these objects that the home has. */
function addObjects({ picture }: Project, { objects }: Home, places: [object: number, x: number, y: number][]) {
  places.forEach(([object_id, x, y], index) => {
    const object = objects.get(object_id);
    if (object) picture.add('tiles', [{ id: index + 1, name: String(object.name), object_id, x, y }]);
  });
}

/** Adds a tile that leads to another project, with that project's record. */
function addNested({ picture }: Project, nested: Project, tile: JsonMap) {
  const record = recordOf(nested);
  picture.records('projects').set(Number(record.id), record);
  picture.add('tiles', [{ ...tile, project_id: record.id! }]);
}

/** On v3, the new x of a moved map element is sent as if the element were a project, with its id only in the path. */
function asProjectMoves(type: string, body: AnswerMap): AnswerMap {
  if (type !== 'update' || !Array.isArray(body.updates)) return body;
  const updates = (body.updates as unknown as { instance: { root: string; id: number }; jsonpath: string }[]).map(
    ({ instance: { root, id }, jsonpath, ...change }) =>
      root === 'tiles' && jsonpath === 'x'
        ? { ...change, instance: { root: 'projects' }, jsonpath: `${id}.x` }
        : { ...change, instance: { root, id }, jsonpath },
  );
  return { ...body, updates: updates as unknown as AnswerMap[] };
}
