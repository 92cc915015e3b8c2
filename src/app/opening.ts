import { when } from 'mobx';
import type { App } from '../core/app';
import type { AccountLink } from '../core/auth/loginFlow';
import type { Json, JsonMap } from '../core/json/json';
import { logLine } from '../core/log/logLine';
import { parseStored } from '../core/settings/storing';
import { translate } from '../core/texts/translate';
import { parseUrl } from '../platform/parseUrl';
import { lazy } from '../ui/navigation/lazy';
import type { AppNavigator } from '../ui/navigation/navigator';

const EventPage = lazy(() => import('../controls/journal/EventPage'));

/** Where links and pushes may lead. */
const openable =
  /^\/(main|devices?|programms|programs?|projects?|cameras|monitoring|analytics|graphs|journals|templates|more|admin|object)([/?]|$)/;

/** What is to open; the log knows it by its name. */
interface Request {
  name: string;
  open: () => void;
  /** Whom a push has come for, who may have to sign in again. A link is for whoever has tapped it. */
  account?: string;
}

/** Opens what a link or a tapped push means, if need be after sign-in. */
export class Opening {
  /** Of several that wait for the sign-in, the last one opens. */
  private waiting: Request | undefined;

  constructor(
    private readonly app: Pick<App, 'session' | 'access' | 'login'>,
    private readonly navigator: Pick<AppNavigator, 'address' | 'go' | 'push'>,
  ) {}

  /** A link to an account may end the session, and is done once the cloud has answered. Others wait for nothing. */
  async openLink(link: string): Promise<void> {
    const url = parseUrl(link);
    const account = url && accountLinkIn(url);
    if (account) return this.app.login.openLink(account);
    const address = url && addressIn(url);
    if (address) this.open(address, 'link');
    else logLine(`DEEP_LINK нечего открывать: ${link}`);
  }

  /** A link to an account, which may end the session. */
  isOfAccount(link: string): boolean {
    const url = parseUrl(link);
    return url !== undefined && accountLinkIn(url) !== undefined;
  }

  /** What a tapped push says of the screen, or of the event, that it belongs to. */
  async fromPush(data: JsonMap, source: string): Promise<void> {
    const address = addressOfPush(data);
    if (address) return this.open(address, source);
    const { readJournalEvent } = await import('../core/model/journalEvent');
    const event = readJournalEvent(eventOfPush(data));
    if (!event) return logLine(`PUSH_OPEN [${source}] нечего открывать: ${Object.keys(data).join(', ')}`);
    const open = () => void this.navigator.push(EventPage, { event, showsObject: true }, { title: translate('Event') });
    this.whenReady({ name: `journal event: ${event.headline}`, open }, source);
  }

  open(address: string, source: string): void {
    if (!openable.test(address)) return logLine(`EXT_OPEN адрес не разрешён: ${address}`);
    const open = () => {
      if (this.navigator.address === address) return logLine(`EXT_OPEN уже на ${address}`);
      this.navigator.go(address);
    };
    this.whenReady({ name: address, open }, source);
  }

  private whenReady(request: Request, source: string) {
    const { session } = this.app;
    // Whoever has to sign in again does that first: an address would close the page that says so.
    const isReady = () => session.state === 'signedIn' && !session.needsSignIn && this.navigator.address !== undefined;
    logLine(`EXT_OPEN [${source}]${isReady() ? '' : ' отложено до входа:'} ${request.name}`);
    const isWaiting = this.waiting !== undefined;
    this.waiting = { ...request, account: source === 'link' ? undefined : session.account?.email };
    // The home comes first, so that "Back" leads there.
    if (!isWaiting) when(isReady, () => setTimeout(() => this.show()));
  }

  private show() {
    const { name, open, account } = this.waiting!;
    this.waiting = undefined;
    if (account !== undefined && !this.app.session.isAccount(account))
      return logLine(`EXT_OPEN для другого пользователя: ${name}`);
    if (this.app.access.cabinet === 'old')
      return logLine(`EXT_OPEN приложение в v1, внешний переход пропущен: ${name}`);
    open();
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

/** Push services carry texts alone, so an event comes as the text of its JSON. */
const eventOfPush = ({ event }: JsonMap): Json | undefined => (typeof event === 'string' ? parseStored(event) : event);
