import { isJsonMap, type JsonMap } from '../src/core/json/json';

/** What a request brings, once it has the form that its cabinet wants. */
export interface Brought {
  params: JsonMap;
  token: string;
  file?: Blob;
}

/** A request that the real cloud would not understand. It says what is wrong with it. */
export class Malformed extends Error {}

const typeOf = (request: Request) => request.headers.get('content-type')?.split(';')[0]?.trim() ?? '';

function jsonMap(text: string): JsonMap {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    throw new Malformed('The body is no JSON');
  }
  if (!isJsonMap(value)) throw new Malformed('The body is no JSON object');
  return value;
}

async function form(request: Request, fileAllowed: boolean): Promise<{ fields: [string, string][]; file?: Blob }> {
  const entries = [...(await request.formData())];
  const fields = entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string');
  const files = entries.filter(([, value]) => typeof value !== 'string');
  if (files.some(([name]) => name !== 'file' || !fileAllowed) || files.length > 1)
    throw new Malformed('Unexpected file in the form');
  return { fields, file: files[0]?.[1] as Blob | undefined };
}

/** The token only in its header; parameters in the query of a GET, else in a JSON object. */
export async function readNewRequest(request: Request, fileAllowed: boolean): Promise<Brought> {
  const url = new URL(request.url);
  const authorization = request.headers.get('authorization');
  if (authorization && !authorization.startsWith('Bearer ')) throw new Malformed('The token needs "Bearer "');
  const token = authorization?.slice('Bearer '.length) ?? '';
  const brought: Brought = { params: Object.fromEntries(url.searchParams), token };
  const type = typeOf(request);
  if (type === 'multipart/form-data') {
    const { fields, file } = await form(request, fileAllowed);
    Object.assign(brought.params, Object.fromEntries(fields));
    brought.file = file;
  } else if (type && type !== 'application/json' && fileAllowed) {
    brought.file = await request.blob();
  } else {
    const text = await request.text();
    if (text && type !== 'application/json') throw new Malformed('The body needs "Content-Type: application/json"');
    if (text) Object.assign(brought.params, jsonMap(text));
  }
  if (token && JSON.stringify(brought.params).includes(token))
    throw new Malformed('The token belongs in its header only');
  return brought;
}

/** Their form comes in parts, as with a file, though they bring none. */
const comesInParts = /\/projects\/(set_project|change_project_data|change_main_project)$/;

/** The old cabinet's first form: a POST with the one field "j" that holds JSON with the token. */
export async function readOldRequest(request: Request, fileAllowed: boolean): Promise<Brought> {
  const isInParts = fileAllowed || comesInParts.test(new URL(request.url).pathname);
  const type = isInParts ? 'multipart/form-data' : 'application/x-www-form-urlencoded';
  if (typeOf(request) !== type) throw new Malformed(`The parameters belong in a form, ${type}`);
  const { fields, file } = await form(request, fileAllowed);
  const [field] = fields;
  if (fields.length !== 1 || field?.[0] !== 'j') throw new Malformed('The form has exactly one field, "j"');
  const params = jsonMap(field[1]);
  return { params, token: typeof params.token === 'string' ? params.token : '', file };
}

/** Numbers come back as such: texts alone would hide a parameter of the wrong type. */
function queryOf(url: URL): JsonMap {
  const isNumber = /^-?\d+(\.\d+)?$/;
  return Object.fromEntries(
    Array.from(url.searchParams, ([name, value]) => [name, isNumber.test(value) ? Number(value) : value]),
  );
}

/**
 * Its second form: the bare token in the header; the parameters in the query of a GET, else in JSON that holds the token
 * too, or with a file in a form. Calls for the key of other programs have no token in their JSON.
 */
export async function readOldV1Request(request: Request, fileAllowed: boolean): Promise<Brought> {
  const url = new URL(request.url);
  const token = request.headers.get('authorization') ?? '';
  const brought: Brought = { params: {}, token };
  if (request.method === 'GET') {
    // A `Request` can't hold such a body, but its length tells of it
    if (Number(request.headers.get('content-length'))) throw new Malformed('A GET has no body');
    brought.params = queryOf(url);
  } else if (typeOf(request) === 'multipart/form-data') {
    const { fields, file } = await form(request, fileAllowed);
    brought.params = Object.fromEntries(fields);
    brought.file = file;
  } else if (typeOf(request) === 'application/json') brought.params = jsonMap(await request.text());
  else throw new Malformed('The parameters belong in a JSON object, with its "Content-Type"');
  if (request.method === 'GET' || url.pathname.endsWith('/v1/integration/token')) {
    if ('token' in brought.params) throw new Malformed('The token belongs in its header only');
  } else if ((brought.params.token ?? '') !== token)
    throw new Malformed('The token belongs in the header and in the body');
  return brought;
}
