/*
 * Keeps the old cabinet's projects in the array at oldHome.projects, which the routes read and
 * change in place. Creating or changing a project first passes through projectParams and the
 * checks of its data, which are stricter about the shape of a saved project than of a new one. The
 * main project is marked by a flag on the records themselves, and makeMain is what moves it.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { refuseOld } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { plan } from '../plans';

const pictureProject = 1;
const mapProject = 2;
/**
 * The third type has no name of its own; its rules are what remains in the checks below when a
 * project is neither a picture nor a map. The wide element type lets includes take an unchecked
 * value.
 */
const types: readonly Json[] = [pictureProject, mapProject, 3];

/** The old cabinet's projects, each of which is saved as a whole. */
export function oldProjects(cloud: Cloud) {
  const projectOf = ({ user: { oldHome }, params }: Exchange) => {
    // The comparison is strict, so an id sent as the string "5" does not find project 5. The
    // record itself is returned, not a copy, and the routes below depend on that to change it.
    const project = oldHome.projects.find(({ id }) => id === params.id_project);
    if (!project) throw refuseOld('notFound');
    return project;
  };

  cloud.oldCabinet('projects/get_project', ['id_project'], (exchange) => projectOf(exchange));
  cloud.oldCabinet(
    'projects/get_main_project',
    [],
    ({ user }) => user.oldHome.projects.find((project) => project.main_project === 1) ?? {},
  );
  cloud.oldCabinet('projects/get_projects_from_id_project', ['id_project'], ({ user, params: { id_project: ids } }) => {
    if (!Array.isArray(ids)) return refuseOld('malformed');
    // Ids that match nothing are skipped, and the result follows the order of the saved projects,
    // not that of the request.
    return { list: user.oldHome.projects.filter(({ id }) => ids.includes(id!)) };
  });

  cloud.oldCabinet('projects/set_project', ({ user: { oldHome }, params }) => {
    const { type, name, set_main, project_data: data } = projectParams(params);
    if (!isValid(type, name, set_main) || !fitsNewProject(type, data)) return refuseOld('malformed');
    // The new id is one above the highest: 4 and 7 give 8, and the 0 makes the first project 1. If
    // the project with the highest id is deleted, its id is given out again.
    const id = Math.max(0, ...oldHome.projects.map((project) => Number(project.id))) + 1;
    // New projects go to the front of the list. The flag starts at 0 and is set by makeMain, which
    // also clears it on the previous main project.
    oldHome.projects.unshift({ id, name: name!, project_type: type!, main_project: 0, project_data: data! });
    if (set_main === 1) makeMain(oldHome.projects, id);
    return { id_project: id };
  });
  cloud.oldCabinet('projects/change_project_data', (exchange) => {
    // The project is looked up first, so an unknown id is refused as not found even if the other
    // parameters are malformed.
    const project = projectOf(exchange);
    const { type, name, set_main, project_data: data } = projectParams(exchange.params);
    if (!isValid(type, name, set_main) || !fitsSavedProject(type, data)) return refuseOld('malformed');
    // The data are replaced, not merged. The id and the main flag are left alone, so a set_main of
    // 0 does not take the flag from a project that has it.
    Object.assign(project, { name, project_type: type, project_data: data });
    if (set_main === 1) makeMain(exchange.user.oldHome.projects, Number(project.id));
    return {};
  });
  cloud.oldCabinet('projects/change_project_name', ['id_project', 'name'], (exchange) => {
    const { name } = exchange.params;
    if (typeof name !== 'string') return refuseOld('malformed');
    projectOf(exchange).name = name;
    return {};
  });
  cloud.oldCabinet('projects/change_project_type', ['id_project', 'type'], (exchange) => {
    const { type } = exchange.params;
    if (!types.includes(type!)) return refuseOld('malformed');
    projectOf(exchange).project_type = type!;
    return {};
  });
  cloud.oldCabinet('projects/change_main_project', ['id_project'], (exchange) => {
    makeMain(exchange.user.oldHome.projects, Number(projectOf(exchange).id));
    return {};
  });
  cloud.oldCabinet('projects/delete_project', ['id_project'], (exchange) => {
    const { projects } = exchange.user.oldHome;
    // indexOf finds the project because projectOf returns the very element of this array. An
    // unknown id throws before splice runs; otherwise an index of -1 would remove the last
    // project. Deleting the main project leaves none, and get_main_project then answers with an
    // empty map.
    projects.splice(projects.indexOf(projectOf(exchange)), 1);
    return {};
  });

  cloud.file('uploads/cottage.svg', () => new Response(plan, { headers: { 'content-type': 'image/svg+xml' } }));
}

/**
 * Goes through the whole list, so that at most one project has the flag afterwards. The id must be
 * a number, as it is compared strictly.
 */
function makeMain(projects: JsonMap[], id: number) {
  for (const project of projects) project.main_project = project.id === id ? 1 : 0;
}

/** The parameters of a project. Any others are refused. */
function projectParams({ token, id_project, type, name, set_main, project_data, ...unknownParams }: JsonMap) {
  // The token and the id are named in the pattern above just so that they do not count as unknown.
  if (Object.keys(unknownParams).length) throw refuseOld('malformed');
  return { token, id_project, type, name, set_main, project_data };
}
const isValid = (type?: Json, name?: Json, isMain?: Json) =>
  types.includes(type!) && typeof name === 'string' && (isMain === 0 || isMain === 1);

const hasNumbers = (value: Json | undefined, ...names: string[]) =>
  isJsonMap(value) && names.every((name) => typeof value[name] === 'number');
/**
 * The names are sorted, so the order of the members in the request does not matter: an image with
 * src before id still gives "id,src".
 */
const namesOf = (data: JsonMap) => Object.keys(data).toSorted().join();
const isImage = (value: Json | undefined) => isJsonMap(value) && namesOf(value) === 'id,src';
const isEmptyList = (value: Json | undefined) => Array.isArray(value) && !value.length;

/** Whether data fit a new project, which has empty lists where a saved one has maps. */
function fitsNewProject(type: Json | undefined, data: Json | undefined): boolean {
  if (!isJsonMap(data)) return false;
  // A new map has a zoom and no elements yet; an additional member makes the names differ and the
  // data are refused.
  if (type === mapProject) return namesOf(data) === 'zoom' && hasNumbers(data.zoom, 'lat', 'lng', 'zoom');
  // An image is required for a picture. For the third type it is not checked here, although a
  // saved project of that type must not have one.
  const { img, equipments, projects, ...unknownMembers } = data;
  return (
    !Object.keys(unknownMembers).length &&
    isEmptyList(equipments) &&
    isEmptyList(projects) &&
    (type !== pictureProject || isImage(img))
  );
}

/** Whether data fit a saved project: positions by id, in percent of the picture; on a map, projects by index. */
function fitsSavedProject(type: Json | undefined, data: Json | undefined): boolean {
  if (!isJsonMap(data)) return false;
  // Each entry must repeat its own key: with "id" as the key member, 12 has to lead to an entry
  // whose id is 12. Keys are strings in JSON, hence the conversion. A map without entries passes.
  const arePlaced = (value: Json | undefined, key: string, ...names: string[]) =>
    isJsonMap(value) &&
    Object.entries(value).every(([at, one]) => hasNumbers(one, 'id', ...names) && String((one as JsonMap)[key]) === at);
  // Elements on a map are keyed by num, their index, so the id within an element may differ from
  // its key.
  if (type === mapProject)
    return (
      namesOf(data) === 'elements,zoom' &&
      hasNumbers(data.zoom, 'lat', 'lng', 'zoom') &&
      arePlaced(data.elements, 'num', 'lat', 'lng', 'num')
    );
  // The rest pattern collects members that a saved project may not have, and one of them is enough
  // for a refusal.
  const { img, clouse_name: isNameless, equipments, projects, ...unknownMembers } = data;
  return (
    !Object.keys(unknownMembers).length &&
    typeof isNameless === 'boolean' &&
    (type === pictureProject ? isImage(img) : img === undefined) &&
    arePlaced(equipments, 'id', 'x', 'y') &&
    arePlaced(projects, 'id', 'x', 'y', 'height', 'width')
  );
}
