import { type Refusal, refuse, refuseOld } from './answers';
import { Routes } from './routes';

/** The delay in milliseconds, or a promise to wait for. */
type Late = number | Promise<unknown>;

/** The fault of a call: another answer, one that is late, or none. */
export type Trouble =
  | { status: number }
  | { error: number; late?: Late }
  | { body: string }
  | { late: Late }
  | 'hang'
  | 'drop';

/** Thrown by `fetch` when no answer comes. */
export class Unreachable extends TypeError {}

/** Faults that tests have ordered, each for one call. */
export class Troubles {
  private readonly waiting: { method?: string; routes: Routes<true>; trouble: Trouble }[] = [];

  /** Orders a fault for a route: a path as in the areas, optionally after a method. */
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

/** Applies a fault. Returns undefined if the call is to be handled as usual. */
export async function applyTrouble(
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
