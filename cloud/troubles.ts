import { type Refusal, refuse, refuseOld } from './answers';
import { Routes } from './routes';

/** By so many milliseconds, or until something has happened. */
type Late = number | Promise<unknown>;

/** What becomes of the next call of a route: another answer, one that is late, or none. */
export type Trouble =
  | { status: number }
  | { error: number; late?: Late }
  | { body: string }
  | { late: Late }
  | 'hang'
  | 'drop';

/** What `fetch` throws when no answer comes. */
export class Unreachable extends TypeError {}

/** Troubles on order, each for one call. */
export class Troubles {
  private readonly waiting: { method?: string; routes: Routes<true>; trouble: Trouble }[] = [];

  /** The route is a path as areas name it, after its method if that counts. */
  add(route: string, trouble: Trouble) {
    const [path = '', method] = route.split(' ').toReversed();
    const routes = new Routes<true>();
    routes.add('any', path, true);
    this.waiting.push({ method, routes, trouble });
  }

  take(method: string, path: string): Trouble | undefined {
    const index = this.waiting.findIndex(
      (entry) =>
        (entry.method ?? method) === method &&
        (entry.routes.find('any', path) ?? entry.routes.find('any', path.replace(/^v\d\//, ''))),
    );
    return index < 0 ? undefined : this.waiting.splice(index, 1)[0]?.trouble;
  }
}

/** The answer that a trouble leaves, or undefined when the call goes on. */
export async function troubled(
  trouble: Trouble,
  { signal }: Request,
  isOldCabinet: boolean,
): Promise<Response | Refusal | undefined> {
  if (trouble === 'drop') throw new Unreachable('The connection was closed');
  if (trouble === 'hang')
    return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  if ('late' in trouble) {
    const { late } = trouble;
    await (typeof late === 'number' ? new Promise((resolve) => setTimeout(resolve, late)) : late);
  }
  if ('error' in trouble) return isOldCabinet ? refuseOld(trouble.error) : refuse(trouble.error);
  if ('late' in trouble) return undefined;
  const [status, body] = 'status' in trouble ? [trouble.status, `<h1>${trouble.status}</h1>`] : [200, trouble.body];
  return new Response(body, { status, headers: { 'content-type': 'text/html' } });
}
