import { when } from 'mobx';
import type { App } from '../core/app';
import type { AccountLink } from '../core/auth/loginFlow';
import type { JsonMap } from '../core/json/json';
import { logLine } from '../core/log/logLine';
import type { AppNavigator } from '../ui/navigation/navigator';

/** Where links and pushes may lead. */
const openable =
  /^\/(main|devices?|programms|programs?|projects?|cameras|monitoring|analytics|graphs|journals|templates|more|admin|object)([/?]|$)/;

/** Opens what a link or a tapped push means, if need be after sign-in. */
export class Opening {
  /** Of several that wait for the sign-in, the last one opens. */
  private waiting: string | undefined;

  constructor(
    private readonly app: Pick<App, 'session' | 'access' | 'login'>,
    private readonly navigator: Pick<AppNavigator, 'address' | 'go'>,
  ) {}

  /** The session must have been restored, or be about to be: a link to an account ends it. */
  openLink(link: string): void {
    const url = URL.canParse(link) ? new URL(link) : undefined;
    const account = url && accountLinkIn(url);
    if (account) return void this.app.login.openLink(account);
    const address = url && addressIn(url);
    if (address) this.open(address, 'link');
    else logLine(`DEEP_LINK нечего открывать: ${link}`);
  }

  /** What a tapped push says of the screen that it belongs to. */
  fromPush(data: JsonMap, source: string): void {
    const address = addressOfPush(data);
    if (address) this.open(address, source);
    else logLine(`PUSH_OPEN [${source}] нечего открывать: ${Object.keys(data).join(', ')}`);
  }

  open(address: string, source: string): void {
    if (!openable.test(address)) return logLine(`EXT_OPEN адрес не разрешён: ${address}`);
    const { session } = this.app;
    const isReady = () => session.state === 'signedIn' && this.navigator.address !== undefined;
    logLine(`EXT_OPEN [${source}]${isReady() ? '' : ' отложено до входа:'} ${address}`);
    const isWaiting = this.waiting !== undefined;
    this.waiting = address;
    // The home comes first, so that "Back" leads there.
    if (!isWaiting) when(isReady, () => setTimeout(() => this.show()));
  }

  private show() {
    const address = this.waiting!;
    this.waiting = undefined;
    if (this.app.access.cabinet === 'old')
      return logLine(`EXT_OPEN приложение в v1, внешний переход пропущен: ${address}`);
    if (this.navigator.address === address) return logLine(`EXT_OPEN уже на ${address}`);
    this.navigator.go(address);
  }
}

/** The address within the app that a link names, in its fragment or its path. */
function addressIn({ hash, pathname, search }: URL): string | undefined {
  if (hash.startsWith('#/')) return hash.slice(1);
  return pathname === '' || pathname === '/' ? undefined : pathname + search;
}

/** A link from an e-mail of the cloud, which confirms an address or allows a new password. */
function accountLinkIn({ protocol, origin, pathname, search, hash }: URL): AccountLink | undefined {
  const address = /^https?:$/.test(protocol) ? origin : undefined;
  const value = (query: string, name: string) => {
    const text = new URLSearchParams(query).get(name);
    return text?.trim() ? text : undefined;
  };
  const isFirstPage = ['', '/', '/login'].includes(pathname);
  const reset = isFirstPage || pathname === '/reset-password' ? value(search, 'reset_password') : undefined;
  if (reset) return { kind: 'reset', code: reset, address };
  const [innerPath = '', innerQuery = ''] = hash ? hash.slice(1).split('?', 2) : [pathname, search];
  const code =
    (isFirstPage && value(search, 'account_activation')) ||
    (innerPath.replaceAll('/', '') === 'login' && value(innerQuery, 'verification'));
  return code ? { kind: 'confirm', code, address } : undefined;
}

function addressOfPush(data: JsonMap): string | undefined {
  const text = (name: string) => (typeof data[name] === 'string' ? data[name].trim() : '');
  if (text('route')) return text('route');
  const id = typeof data.object_id === 'number' ? String(data.object_id) : text('object_id');
  if (!/^\d+$/.test(id)) return undefined;
  return text('section') ? `/object/${id}/section/${text('section')}` : `/object/${id}`;
}
