import { when } from 'mobx';
import type { App } from '../core/app';
import type { AccountLink } from '../core/auth/loginFlow';
import type { JsonMap } from '../core/json/json';
import { logLine } from '../core/log/logLine';
import type { AppNavigator } from '../ui/navigation/navigator';

/** Where links and pushes may lead. */
const openable =
  /^\/(main|devices|programms|projects?|cameras|monitoring|analytics|graphs|journals|templates|more|admin|object|programs?|device)(\/|$)/;

/** Opens what a link or a tapped push means, if need be after sign-in. */
export class Opening {
  /** Of several that wait for the sign-in, the last one opens. */
  private waiting: string | undefined;

  constructor(
    private readonly app: App,
    private readonly navigator: AppNavigator,
  ) {}

  /** The session must have been restored, or be about to be: a link to an account ends it. */
  openLink(link: string): void {
    const url = new URL(link);
    const account = accountLinkIn(url);
    if (account) return void this.app.login.openLink(account);
    const address = addressIn(url);
    if (address) this.open(address, 'link');
    else logLine(`DEEP_LINK нечего открывать: ${url.origin}${url.pathname}`);
  }

  /** What a push says of the screen that it belongs to. */
  openPush(data: JsonMap, source: string): void {
    const address = addressOfPush(data);
    if (address) this.open(address, source);
    else logLine(`PUSH_OPEN [${source}] нечего открывать: ${Object.keys(data).join(', ')}`);
  }

  open(address: string, source: string): void {
    const path = address.split('?')[0]!;
    if (!openable.test(path)) return logLine(`EXT_OPEN адрес не разрешён: ${path}`);
    const { session } = this.app;
    const isWaiting = this.waiting !== undefined;
    this.waiting = address;
    if (isWaiting) return;
    if (session.state !== 'signedIn') logLine(`EXT_OPEN [${source}] отложено до входа: ${path}`);
    when(
      () => session.state === 'signedIn' && this.navigator.address !== undefined,
      // The home comes first, so that "Back" leads there.
      () => setTimeout(() => this.show()),
    );
  }

  private show() {
    const address = this.waiting!;
    this.waiting = undefined;
    const path = address.split('?')[0];
    if (this.app.access.cabinet === 'old')
      return logLine(`EXT_OPEN приложение в v1, внешний переход пропущен: ${path}`);
    if (this.navigator.address === address) return logLine(`EXT_OPEN уже на ${path}`);
    this.navigator.go(address);
  }
}

/** The address within the app that a link names, in its fragment or its path. */
export function addressIn({ hash, pathname, search }: URL): string | undefined {
  if (hash.startsWith('#/')) return hash.slice(1);
  return pathname === '' || pathname === '/' ? undefined : pathname + search;
}

/** A link from an e-mail of the cloud, which confirms an address or allows a new password. */
export function accountLinkIn(url: URL): AccountLink | undefined {
  const { protocol, origin, pathname, searchParams, hash } = url;
  const address = /^https?:$/.test(protocol) ? origin : undefined;
  const value = (params: URLSearchParams, name: string) => (params.get(name)?.trim() ? params.get(name)! : undefined);
  const reset = ['', '/', '/login', '/reset-password'].includes(pathname) && value(searchParams, 'reset_password');
  if (reset) return { kind: 'reset', code: reset, address };
  const [innerPath = '', innerQuery = ''] = hash ? hash.slice(1).split('?', 2) : [pathname, searchParams.toString()];
  const code =
    (['', '/', '/login'].includes(pathname) && value(searchParams, 'account_activation')) ||
    (innerPath.replaceAll('/', '') === 'login' && value(new URLSearchParams(innerQuery), 'verification'));
  return code ? { kind: 'confirm', code, address } : undefined;
}

export function addressOfPush(data: JsonMap): string | undefined {
  const text = (name: string) => (typeof data[name] === 'string' ? data[name].trim() : '');
  if (text('route')) return text('route');
  const id = typeof data.object_id === 'number' ? String(data.object_id) : text('object_id');
  if (!/^\d+$/.test(id)) return undefined;
  return text('section') ? `/object/${id}/section/${text('section')}` : `/object/${id}`;
}
