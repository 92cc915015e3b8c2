import { version } from '../package.json';
import { isJsonMap, type JsonMap } from '../src/core/json/json';
import { AccessPoint } from './accessPoint';
import type { Account, Cabinet, Session } from './accounts';
import { type Answer, Refusal, refuse, refuseOld, toJsonText } from './answers';
import { Cameras } from './cameras';
import { errorText } from './catalog';
import { mailCode } from './credentials';
import { type Fixtures, oldCommandsOf } from './fixtures';
import { Home, memberOf } from './home';
import { type ApiServer, type Server, serverOf } from './hosts';
import { OldHome } from './oldHome';
import { Pushes } from './pushes';
import { Malformed, readNewRequest, readOldRequest, readOldV1Request, type RequestContent } from './requests';
import { Routes } from './routes';
import { type StreamHandler, Streams } from './streams';
import { applyTrouble, type Trouble, Troubles, Unreachable } from './troubles';

export interface OpenExchange {
  request: Request;
  params: JsonMap;
  /** The number that stands for ":id" in the path. */
  id: number;
  names: Record<string, string>;
  file?: Blob;
}
export interface Exchange extends OpenExchange {
  user: Account;
  session: Session;
}

/** By e-mail, the fixtures' function for the account's home. */
const fixtureFunctions: Readonly<Record<string, 'ann' | 'vera' | 'mila'>> = {
  'ann@home.test': 'ann',
  'vera@home.test': 'vera',
  'mila@home.test': 'mila',
};

/** Members that each user of a shared object has for themselves. */
const personalMembers = new Set(['access', 'favorite', 'hidden', 'order']);

type HandlerResult = Answer | Refusal | Response;
type Handler<E> = (exchange: E) => HandlerResult | Promise<HandlerResult>;
export interface RouteOptions {
  /** Needs no token. */
  open?: boolean;
  /** Takes a file. */
  file?: boolean;
  /** The only version that has it; by default both. */
  version?: 'v3' | 'v4';
}
interface Route extends RouteOptions {
  handler: Handler<Exchange>;
  /** The allowed parameters; without it the handler checks them. */
  allowedParams?: readonly string[];
}

export interface Mail {
  to: string;
  about: 'confirmation' | 'password' | 'address';
  code: string;
  /** The account's cabinet; by default the new one. */
  cabinet?: Cabinet;
}

export interface Call {
  method: string;
  url: string;
  host: string;
  path: string;
  params: JsonMap;
  headers: Record<string, string>;
}
export interface Missed extends Call {
  reason: string;
}

/**
 * The stand-in cloud of development and tests: both cabinets, the admin service and the files, told apart by the first
 * labels of the host name. It refuses malformed requests.
 */
export class Cloud {
  /** The latest calls, oldest first. */
  readonly calls: Call[] = [];
  /** Calls without a route, malformed ones, and ones with wrong parameters: each is a fault of the app. */
  readonly missed: Missed[] = [];
  onMissed?: (missed: Missed) => void;
  readonly accounts: Account[] = [];
  readonly sessions = new Map<string, Session>();
  readonly streams = new Streams();
  readonly pushes = new Pushes();
  readonly accessPoint = new AccessPoint();
  readonly cameras = new Cameras();
  /** The e-mails that the cloud has sent, each with its confirmation code. */
  readonly mails: Mail[] = [];
  onMail?: (mail: Mail) => void;
  /** Milliseconds before each answer. */
  delay = 0;
  /** The maintenance file, if there is one. */
  announcement: (() => Response | Promise<Response>) | undefined;

  /** The newest version of the app that its maker offers. */
  appVersion = version;

  private readonly routes = { new: new Routes<Route>(), old: new Routes<Route>(), admin: new Routes<Route>() };
  private readonly files = new Routes<Handler<OpenExchange>>();
  private readonly troubles = new Troubles();
  /** Requests in flight. Node.js doesn't fire the abort signal of a request that nobody references. */
  private readonly inFlight = new Set<Request>();
  private lastId = 0;

  /** @param fixtures files that add objects and commands to the homes */
  constructor(private readonly fixtures: readonly Fixtures[] = []) {}

  newCabinet(
    method: string,
    path: string,
    handler: Handler<OpenExchange>,
    options: RouteOptions & { open: true },
  ): void;
  newCabinet(method: string, path: string, handler: Handler<Exchange>, options?: RouteOptions): void;
  newCabinet(method: string, path: string, handler: Handler<Exchange>, options: RouteOptions = {}) {
    for (const version of options.version ? [options.version] : ['v3', 'v4'])
      this.routes.new.add(method, `${version}/${path}`, { ...options, handler });
  }

  /**
   * Adds a route of the old cabinet, such as "GET v1/notifications/history"; without a method it is a POST.
   * @param allowedParams a request with any other parameter is refused, except for the token of a route that needs one
   */
  oldCabinet(
    route: string,
    allowedParams: readonly string[],
    handler: Handler<OpenExchange>,
    options: RouteOptions & { open: true },
  ): void;
  oldCabinet(route: string, allowedParams: readonly string[], handler: Handler<Exchange>, options?: RouteOptions): void;
  oldCabinet(route: string, handler: Handler<OpenExchange>, options: RouteOptions & { open: true }): void;
  oldCabinet(route: string, handler: Handler<Exchange>, options?: RouteOptions): void;
  oldCabinet(route: string, ...args: unknown[]) {
    const [path = '', method = 'POST'] = route.split(' ').toReversed();
    const allowedParams = Array.isArray(args[0]) ? (args.shift() as string[]) : undefined;
    const [handler, options] = args as [Handler<Exchange>, RouteOptions?];
    this.routes.old.add(method, path, { ...options, handler, allowedParams });
  }

  admin(method: string, path: string, handler: Handler<OpenExchange>, options: RouteOptions & { open: true }): void;
  admin(method: string, path: string, handler: Handler<Exchange>, options?: RouteOptions): void;
  admin(method: string, path: string, handler: Handler<Exchange>, options: RouteOptions = {}) {
    this.routes.admin.add(method, `v3/${path}`, { ...options, handler });
  }

  /** Adds a public file, which also answers HEAD requests. */
  file(path: string, handler: Handler<OpenExchange>) {
    this.files.add('GET', path, handler);
  }

  /** Adds an event stream of the new cabinet. */
  stream(path: string, handler: StreamHandler, options: RouteOptions = {}) {
    this.newCabinet('GET', path, (exchange) => this.streams.start(exchange, handler), options);
  }

  /** @param objects the new cabinet's objects, if not the usual ones */
  addAccount(email: string, password: string, cabinets: readonly Cabinet[] = ['new'], objects?: JsonMap[]): Account {
    const id = 100 + this.accounts.length;
    const commands = this.fixtures.map((file) => file.commands ?? {});
    const payloads = this.fixtures.map((file) => file.payloads ?? {});
    const home = new Home(objects, commands, payloads);
    const oldHome = new OldHome(oldCommandsOf(this.fixtures));
    const owner = fixtureFunctions[email];
    for (const file of this.fixtures) {
      if (owner) file[owner]?.(home);
      file.otto?.(oldHome);
    }
    home.past.forgetChanges();
    this.joinHomes(home);
    const account = { id, email, password, cabinets, home, oldHome, isConfirmed: true };
    this.accounts.push(account);
    return account;
  }

  /** Runs commands to a shared object in its owner's home, and passes changes on to all who have it. */
  private joinHomes(home: Home) {
    home.commandHomeOf = (object) => {
      const owner = this.accounts.find(({ id }) => id === home.ownerOf(object));
      return owner?.home.objects.has(Number(object.id)) ? owner.home : home;
    };
    home.onUpdate = (id, updates) => {
      const sharedUpdates = updates.filter((update) => !personalMembers.has(memberOf(update)));
      if (!sharedUpdates.length) return;
      for (const { home: otherHome } of this.accounts) {
        const object = otherHome.objects.get(id);
        if (object && otherHome !== home && otherHome.commandHomeOf(object) === home)
          otherHome.applyUpdates(id, structuredClone(sharedUpdates));
      }
    };
  }

  /** Adds an account with empty homes and an unconfirmed e-mail. */
  register(email: string, password: string, cabinet: Cabinet) {
    const account = this.addAccount(email, password, [cabinet], []);
    account.oldHome.clear();
    Object.assign(account, { isConfirmed: false, isNewcomer: true });
    mailCode(this, email, 'confirmation', cabinet);
  }

  account(email: string, cabinet: Cabinet): Account | undefined {
    return this.accounts.find((account) => account.email === email && account.cabinets.includes(cabinet));
  }

  /** Starts a session and returns its token. */
  signIn(email: string, cabinet: Cabinet, token = `${cabinet}-${Math.random().toString(36).slice(2)}`): string {
    const account = this.account(email, cabinet);
    if (!account) throw new Error(`${email} has no account in the ${cabinet} cabinet`);
    const id = ++this.lastId;
    this.sessions.set(token, { id, token, account, cabinet });
    return token;
  }

  signOut(token: string) {
    const session = this.sessions.get(token);
    this.sessions.delete(token);
    if (session) this.streams.endSession(session);
  }

  /** Orders a fault for the next call of a route, such as "devices/:id/command" or "PUT users/email". */
  fail(route: string, trouble: Trouble) {
    this.troubles.add(route, trouble);
  }

  readonly fetch = async (request: Request): Promise<Response> => {
    this.inFlight.add(request);
    try {
      return await this.receive(request);
    } finally {
      this.inFlight.delete(request);
    }
  };

  private async receive(request: Request): Promise<Response> {
    const url = new URL(request.url);
    const server = serverOf(url.hostname);
    if (!server) throw new Unreachable(`No server has the name ${url.hostname}`);
    const call: Call = {
      method: request.method,
      url: request.url,
      host: url.hostname,
      path: url.pathname,
      params: Object.fromEntries(url.searchParams),
      headers: Object.fromEntries(request.headers),
    };
    this.calls.push(call);
    if (this.calls.length > 20_000) this.calls.splice(0, 10_000);
    if (this.delay) await new Promise((resolve) => setTimeout(resolve, this.delay));
    const response = await this.answer(server, call, request);
    response.headers.set('x-request-id', `req-${++this.lastId}`);
    return response;
  }

  private async answer(server: Server, call: Call, request: Request): Promise<Response> {
    const { cabinet } = server;
    const path = cabinet ? (/^\/api\/(.+)$/.exec(call.path)?.[1] ?? '') : call.path;
    const trouble = this.troubles.take(call.method, path);
    const troubledAnswer = trouble && (await applyTrouble(trouble, request, cabinet === 'old'));
    if (troubledAnswer) return respond(troubledAnswer, call, cabinet);
    if (server.cabinet) return this.callRoute(server, path, call, request);
    switch (server.service) {
      case 'files':
        return this.readFile(call, request);
      case 'push':
        return this.pushes.handle(request) ?? this.answerMissed(call, 'No such push service');
      case 'accessPoint':
      case 'cameras': {
        const answer = await this[server.service].handle(request);
        return typeof answer === 'string' ? this.answerMissed(call, answer, 400) : answer;
      }
    }
  }

  /** Finds the route of an API call, checks its form, session and parameters, and runs the handler. */
  private async callRoute(server: ApiServer, path: string, call: Call, request: Request): Promise<Response> {
    const { cabinet } = server;
    const found = handlesPath(server, call.method, path) ? this.routes[cabinet].find(call.method, path) : undefined;
    if (!found) return this.answerMissed(call, 'No such route');
    if (server.isForStreams && !/^v\d\/sse\//.test(path))
      return this.answerMissed(call, 'This name is for event streams only');

    const { target: route, names } = found;
    let content: RequestContent;
    try {
      content = await readerFor(cabinet, path)(request, Boolean(route.file));
    } catch (error) {
      if (!(error instanceof Malformed)) throw error;
      return this.answerMissed(call, error.message, 400);
    }
    call.params = content.params;
    const session = this.sessions.get(content.token);
    if (!route.open && session?.cabinet !== cabinet)
      return respond(cabinet === 'old' ? refuseOld('invalidToken') : refuse('invalidToken'), call, cabinet);
    if (session) applyLanguage(session.account, request);
    const exchange = { ...content, request, names, id: Number(names.id), session, user: session?.account };
    try {
      if (route.allowedParams)
        refuseOtherParams(content.params, route.open ? route.allowedParams : ['token', ...route.allowedParams]);
      return this.toResponse(call, await route.handler(exchange as Exchange), cabinet);
    } catch (error) {
      if (error instanceof Refusal) return this.toResponse(call, error, cabinet);
      throw error;
    }
  }

  private toResponse(call: Call, answer: HandlerResult, cabinet: Cabinet): Response {
    if (answer instanceof Refusal && answer.isAppFault) this.recordMissed(call, answer.message);
    return respond(answer, call, cabinet);
  }

  private async readFile(call: Call, request: Request): Promise<Response> {
    const isHead = call.method === 'HEAD';
    const found = this.files.find(isHead ? 'GET' : call.method, call.path);
    if (!found) return this.answerMissed(call, 'No such file');
    const { target: handler, names } = found;
    const answer = respond(await handler({ request, params: call.params, id: Number(names.id), names }), call);
    return isHead ? new Response(null, answer) : answer;
  }

  private answerMissed(call: Call, reason: string, status = 404) {
    this.recordMissed(call, reason);
    return new Response(`<!doctype html><title>${status}</title><h1>${reason}</h1>`, {
      status,
      headers: { 'content-type': 'text/html' },
    });
  }

  private recordMissed(call: Call, reason: string) {
    const missed = { ...call, reason };
    this.missed.push(missed);
    this.onMissed?.(missed);
  }
}

/** Whether a server handles a path. v4 still deletes accounts by a v3 route. */
function handlesPath({ version }: ApiServer, method: string, path: string): boolean {
  if (!version || path.startsWith(`${version}/`)) return true;
  return version === 'v4' && method === 'DELETE' && path === 'v3/users';
}

function readerFor(cabinet: Cabinet, path: string) {
  if (cabinet !== 'old') return readNewRequest;
  return path.startsWith('v1/') ? readOldV1Request : readOldRequest;
}

function applyLanguage({ home, oldHome }: Account, { headers }: Request) {
  home.language = headers.get('language') ?? home.language;
  oldHome.language = headers.get('accept-language')?.slice(0, 2) ?? oldHome.language;
}

function refuseOtherParams(params: JsonMap, allowedParams: readonly string[]) {
  const name = Object.keys(params).find((param) => !allowedParams.includes(param));
  if (name !== undefined) throw refuseOld('malformed', { name });
}

function respond(answer: HandlerResult, call: Call, cabinet?: Cabinet): Response {
  if (answer instanceof Response) return answer;
  const headers = { 'content-type': 'application/json' };
  if (answer instanceof Refusal) {
    const { error } = answer.body;
    const message = typeof error === 'number' ? { message: errorText(error, call.headers.language) } : {};
    const status = cabinet === 'old' ? 200 : answer.status;
    return new Response(JSON.stringify({ ...answer.body, ...message }), { status, headers });
  }
  if (cabinet === 'old')
    return new Response(toJsonText({ success: true, ...(isJsonMap(answer) ? answer : {}) }), { headers });
  if (answer === undefined) return new Response(null, { status: 204 });
  return new Response(toJsonText(answer), { headers });
}
