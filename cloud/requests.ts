import { isJsonMap, type JsonMap } from '../src/core/json/json';

/** The content of a request, once its form has been checked. */
export interface RequestContent {
  params: JsonMap;
  token: string;
  file?: Blob;
}

/** Thrown for requests that the real cloud wouldn't understand, with the reason. */
export class Malformed extends Error {}

const typeOf = (request: Request) => request.headers.get('content-type')?.split(';')[0]?.trim() ?? '';

function parseJsonMap(text: string): JsonMap {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    throw new Malformed('The body is no JSON');
  }
  if (!isJsonMap(value)) throw new Malformed('The body is no JSON object');
  return value;
}

async function readForm(request: Request, fileAllowed: boolean): Promise<{ fields: [string, string][]; file?: Blob }> {
  const entries = [...(await request.formData())];
  const fields = entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string');
  const files = entries.filter(([, value]) => typeof value !== 'string');
  if (files.some(([name]) => name !== 'file' || !fileAllowed) || files.length > 1)
    throw new Malformed('Unexpected file in the form');
  return { fields, file: files[0]?.[1] as Blob | undefined };
}

/** Whether the parameters belong in the query: for a GET, and for the code that confirms a new e-mail address. */
const hasQuery = ({ method }: Request, { pathname }: URL) =>
  method === 'GET' || (method === 'PATCH' && pathname.endsWith('/users/email'));

/** Reads a request to the new cabinet: the token in the header, parameters in the query or in JSON. */
export async function readNewRequest(request: Request, fileAllowed: boolean): Promise<RequestContent> {
  const url = new URL(request.url);
  if (url.search && !hasQuery(request, url)) throw new Malformed('The parameters belong in the body');
  const authorization = request.headers.get('authorization');
  if (authorization && !authorization.startsWith('Bearer ')) throw new Malformed('The token needs "Bearer "');
  const token = authorization?.slice('Bearer '.length) ?? '';
  const content: RequestContent = { params: Object.fromEntries(url.searchParams), token };
  const type = typeOf(request);
  if (type === 'multipart/form-data') {
    const { fields, file } = await readForm(request, fileAllowed);
    Object.assign(content.params, Object.fromEntries(fields));
    content.file = file;
  } else if (type && type !== 'application/json' && fileAllowed) {
    content.file = await request.blob();
  } else {
    const text = await request.text();
    if (text && type !== 'application/json') throw new Malformed('The body needs "Content-Type: application/json"');
    if (text && hasQuery(request, url)) throw new Malformed('The parameters belong in the query');
    if (text) Object.assign(content.params, parseJsonMap(text));
  }
  if (token && JSON.stringify(content.params).includes(token))
    throw new Malformed('The token belongs in its header only');
  return content;
}

/** Calls that are sent as "multipart/form-data" although they have no file. */
const multipartPaths = /\/projects\/(set_project|change_project_data|change_main_project)$/;

/** Reads the old cabinet's first form of request: a form field "j" with JSON that contains the token. */
export async function readOldRequest(request: Request, fileAllowed: boolean): Promise<RequestContent> {
  const isMultipart = fileAllowed || multipartPaths.test(new URL(request.url).pathname);
  const type = isMultipart ? 'multipart/form-data' : 'application/x-www-form-urlencoded';
  if (typeOf(request) !== type) throw new Malformed(`The parameters belong in a form, ${type}`);
  const { fields, file } = await readForm(request, fileAllowed);
  const [field] = fields;
  if (fields.length !== 1 || field?.[0] !== 'j') throw new Malformed('The form has exactly one field, "j"');
  const params = parseJsonMap(field[1]);
  return { params, token: typeof params.token === 'string' ? params.token : '', file };
}

/** A query's parameters, with numbers as numbers, so that a wrong type is noticed. */
function parseQuery(url: URL): JsonMap {
  const isNumber = /^-?\d+(\.\d+)?$/;
  return Object.fromEntries(
    Array.from(url.searchParams, ([name, value]) => [name, isNumber.test(value) ? Number(value) : value]),
  );
}

/**
 * Reads the old cabinet's second form of request: the bare token in the header; parameters in the query of a GET,
 * otherwise in JSON with the token, or in a form with a file. Calls for the API key have no token in their JSON.
 */
export async function readOldV1Request(request: Request, fileAllowed: boolean): Promise<RequestContent> {
  const url = new URL(request.url);
  const token = request.headers.get('authorization') ?? '';
  const content: RequestContent = { params: {}, token };
  if (request.method === 'GET') {
    // A `Request` can't have such a body, but the header still tells its length
    if (Number(request.headers.get('content-length'))) throw new Malformed('A GET has no body');
    content.params = parseQuery(url);
  } else if (typeOf(request) === 'multipart/form-data') {
    const { fields, file } = await readForm(request, fileAllowed);
    content.params = Object.fromEntries(fields);
    content.file = file;
  } else if (typeOf(request) === 'application/json') content.params = parseJsonMap(await request.text());
  else throw new Malformed('The parameters belong in a JSON object, with its "Content-Type"');
  if (request.method === 'GET' || url.pathname.endsWith('/v1/integration/token')) {
    if ('token' in content.params) throw new Malformed('The token belongs in its header only');
  } else if ((content.params.token ?? '') !== token)
    throw new Malformed('The token belongs in the header and in the body');
  return content;
}
