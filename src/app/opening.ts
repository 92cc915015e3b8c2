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

/** The addresses that links and pushes may open. */
const openableAddress =
  /^\/(main|devices?|programms|programs?|projects?|cameras|monitoring|analytics|graphs|journals|templates|more|admin|object)([/?]|$)/;

/** A request to open something. The name is for the log. */
interface OpenRequest {
  name: string;
  open: () => void;
  /** The account that received the push. Links have none, and open for any account. */
  account?: string;
}

/** Opens what a link or a tapped push refers to, if need be after the sign-in. */
export class Opening {
  /** What opens after the sign-in. A newer request replaces an older one. */
  private pendingRequest: OpenRequest | undefined;

  constructor(
    private readonly app: Pick<App, 'session' | 'access' | 'login'>,
    private readonly navigator: Pick<AppNavigator, 'address' | 'entries' | 'top' | 'leaveFor' | 'push'>,
  ) {}

  /** Opens a link. A link to an account may end the session, so this resolves once the cloud has answered it. */
  async openLink(link: string): Promise<void> {
    const url = parseUrl(link);
    const account = url && accountLinkIn(url);
    if (account) return this.app.login.openLink(account);
    const address = url && addressIn(url);
    if (address) this.open(address, 'link');
    else logLine(`DEEP_LINK нечего открывать: ${link}`);
  }

  /** Whether a link belongs to an account, and so may end the session. */
  isOfAccount(link: string): boolean {
    const url = parseUrl(link);
    return url !== undefined && accountLinkIn(url) !== undefined;
  }

  /** Opens the screen or the journal event that a tapped push refers to. */
  async openPush(data: JsonMap, source: string): Promise<void> {
    const address = addressOfPush(data);
    if (address) return this.open(address, source);
    const { readJournalEvent } = await import('../core/model/journalEvent');
    const event = readJournalEvent(eventOfPush(data));
    if (!event) return logLine(`PUSH_OPEN [${source}] нечего открывать: ${Object.keys(data).join(', ')}`);
    const open = () => void this.navigator.push(EventPage, { event, showsObject: true }, { title: translate('Event') });
    this.whenReady({ name: `journal event: ${event.headline}`, open }, source);
  }

  open(address: string, source: string): void {
    if (!openableAddress.test(address)) return logLine(`EXT_OPEN адрес не разрешён: ${address}`);
    const open = () => {
      const { address: current, entries, top } = this.navigator;
      // If other pages cover this one, `leaveFor` closes them.
      if (current === address && top === entries[0]) return logLine(`EXT_OPEN уже на ${address}`);
      void this.navigator.leaveFor(address);
    };
    this.whenReady({ name: address, open }, source);
  }

  private whenReady(request: OpenRequest, source: string) {
    const { session } = this.app;
    // Waits for a required new sign-in, since opening an address would close the page that asks for it.
    const isReady = () => session.state === 'signedIn' && !session.needsSignIn && this.navigator.address !== undefined;
    logLine(`EXT_OPEN [${source}]${isReady() ? '' : ' отложено до входа:'} ${request.name}`);
    const isWaiting = this.pendingRequest !== undefined;
    this.pendingRequest = { ...request, account: source === 'link' ? undefined : session.account?.email };
    // Lets the home open first, so that "Back" leads there.
    if (!isWaiting) when(isReady, () => setTimeout(() => this.openPending()));
  }

  private openPending() {
    const { name, open, account } = this.pendingRequest!;
    this.pendingRequest = undefined;
    if (account !== undefined && !this.app.session.isAccount(account))
      return logLine(`EXT_OPEN для другого пользователя: ${name}`);
    if (this.app.access.cabinet === 'old')
      return logLine(`EXT_OPEN приложение в v1, внешний переход пропущен: ${name}`);
    open();
  }
}

/** The address within the app that a link contains, in its fragment or its path. */
function addressIn({ hash, pathname, search }: URL): string | undefined {
  if (hash.startsWith('#/')) return hash.slice(1);
  return pathname === '' || pathname === '/' ? undefined : pathname + search;
}

/** Recognises the links in the cloud's e-mails, which confirm an address or allow a new password. */
function accountLinkIn({ protocol, origin, pathname, search, hash }: URL): AccountLink | undefined {
  const address = /^https?:$/.test(protocol) ? origin : undefined;
  const queryValue = (query: string, name: string) => {
    const text = new URLSearchParams(query).get(name);
    return text?.trim() ? text : undefined;
  };
  const isFirstPage = ['', '/', '/login'].includes(pathname);
  const resetCode = isFirstPage || pathname === '/reset-password' ? queryValue(search, 'reset_password') : undefined;
  if (resetCode) return { kind: 'reset', code: resetCode, address };
  const [innerPath = '', innerQuery = ''] = hash ? hash.slice(1).split('?', 2) : [pathname, search];
  const code =
    (isFirstPage && queryValue(search, 'account_activation')) ||
    (innerPath.replaceAll('/', '') === 'login' && queryValue(innerQuery, 'verification'));
  return code ? { kind: 'confirm', code, address } : undefined;
}

function addressOfPush(data: JsonMap): string | undefined {
  const text = (name: string) => (typeof data[name] === 'string' ? data[name].trim() : '');
  if (text('route')) return text('route');
  const id = typeof data.object_id === 'number' ? String(data.object_id) : text('object_id');
  if (!/^\d+$/.test(id)) return undefined;
  return text('section') ? `/object/${id}/section/${text('section')}` : `/object/${id}`;
}

/** Push services transmit texts only, so an event arrives as serialised JSON. */
const eventOfPush = ({ event }: JsonMap): Json | undefined => (typeof event === 'string' ? parseStored(event) : event);
