import type { JsonMap } from '../src/core/json/json';
import type { Account } from './accounts';
import type { Exchange, OpenExchange } from './cloud';
import { getOrCreate } from './getOrCreate';
import { Stream } from './streams';

export interface Push {
  title?: string;
  body?: string;
  /** The target of a tap: a "route", an "object_id", or an "event". */
  data?: JsonMap;
}

interface Phone {
  account?: Account;
  stream?: Stream;
  /** Pushes that arrived while the phone was disconnected. */
  waitingPushes: Push[];
}

const maxWaitingPushes = 20;

/**
 * The push services, in a form that browsers can use. GET "/firebase" and "/onesignal" open an event stream: first "id"
 * with {"id"}, the phone's id there, then "push" with {"title", "body", "data"} for each push. With "?id=" a phone
 * keeps its former id, and gets the pushes that it has missed. DELETE "/firebase/ID" removes the phone.
 */
export class Pushes {
  private readonly phones = new Map<string, Phone>();
  private phoneCount = 0;

  /** Returns undefined for an unknown request. */
  handle(request: Request): Response | undefined {
    const { pathname, searchParams } = new URL(request.url);
    const [, service, phoneId] = /^\/(firebase|onesignal)(?:\/([\w-]+))?$/.exec(pathname) ?? [];
    if (request.method === 'GET' && service && !phoneId)
      return this.connect(request, searchParams.get('id') || this.newPhoneId(service));
    if (request.method === 'DELETE' && phoneId) return this.remove(phoneId);
    return undefined;
  }

  private newPhoneId(service: string): string {
    return `${service}-${Date.now().toString(36)}-${++this.phoneCount}`;
  }

  private remove(id: string): Response {
    this.phones.get(id)?.stream?.close();
    this.phones.delete(id);
    return new Response(null, { status: 204 });
  }

  private phoneWith(id: string): Phone {
    return getOrCreate(this.phones, id, () => ({ waitingPushes: [] }));
  }

  /** Opens the phone's event stream, and sends the pushes that it has missed. */
  private connect(request: Request, id: string): Response {
    const phone = this.phoneWith(id);
    const exchange: OpenExchange = { request, params: {}, id: 0, names: {} };
    const stream = new Stream(exchange as Exchange);
    phone.stream?.close();
    phone.stream = stream;
    stream.whenClosed(() => phone.stream === stream && delete phone.stream);
    stream.send('id', { id });
    for (const push of phone.waitingPushes.splice(0)) stream.send('push', JSON.stringify(push));
    return stream.response;
  }

  /** Sends a phone the pushes of this account from now on, and of no other. */
  register(id: string, account: Account) {
    this.phoneWith(id).account = account;
  }

  unregister(id: string) {
    const phone = this.phones.get(id);
    if (phone) phone.account = undefined;
  }

  isRegistered(id: string, account: Account): boolean {
    return this.phones.get(id)?.account === account;
  }

  send(account: Account, push: Push) {
    for (const phone of this.phones.values()) {
      if (phone.account !== account) continue;
      if (phone.stream) phone.stream.send('push', JSON.stringify(push));
      else phone.waitingPushes = [...phone.waitingPushes, push].slice(-maxWaitingPushes);
    }
  }
}
