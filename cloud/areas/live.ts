/*
 * Serves the v4 event streams: one for the whole account, and one for a page, which starts out
 * with nothing and gets its content through requests. The POST routes check their parameters
 * strictly, find the caller's subscription and then add or remove objects on it, or open and close
 * named lists. The account stream sends its full state once and after that only differences, found
 * by comparing fresh counts with the last ones. The helpers at the end throw a refusal, so a
 * handler that gets past them holds checked values.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { type AnswerMap, allowOnly, idsIn, refuse, toJsonText } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { IdList, SystemTrees } from '../followedLists';
import { canChangeLists, type Home, runningEvent } from '../home';
import { checkV4Filter, countedMembers, type Domain, filtersOf, select } from '../selection';
import type { Subscription } from '../subscriptions';
import { waitingPeople } from './people';
import { settingsOf } from './userSettings';

const onlyV4 = { version: 'v4' } as const;

/** The v4 streams of an account and of its pages, and the requests that add objects and lists to them. */
export function live(cloud: Cloud) {
  cloud.newCabinet('GET', 'sse/session', (exchange) => cloud.streams.startOrResume(exchange, followAccount), onlyV4);
  cloud.newCabinet('GET', 'sse/page', (exchange) => cloud.streams.startOrResume(exchange, () => {}), onlyV4);

  const subscriptionOf = (exchange: Exchange) => cloud.streams.subscriptionOf(exchange);
  const post = (path: string, handler: (exchange: Exchange) => AnswerMap) =>
    cloud.newCabinet('POST', path, handler, onlyV4);
  post('objects/sse/add', (exchange) => {
    allowOnly(exchange.params, 'filter', 'fields');
    const filter = optionalMap(exchange.params.filter);
    allowOnly(filter, 'ids');
    // Both values are checked before the subscription is touched, so a malformed request adds
    // nothing.
    const [ids, fields] = [idsIn(filter.ids), textsIn(exchange.params.fields)];
    return { missing: subscriptionOf(exchange).addObjects(ids, fields) };
  });
  post('objects/sse/remove', (exchange) => {
    allowOnly(exchange.params, 'ids');
    subscriptionOf(exchange).removeObjects(idsIn(exchange.params.ids));
    return {};
  });
  post('objects/sse/ids', (exchange) => {
    allowOnly(exchange.params, 'name', 'domain', 'filter', 'sorting');
    const { name, domain, filter } = listParamsIn(exchange.params);
    const sorting = optionalMap(exchange.params.sorting);
    allowOnly(sorting, 'order_by', 'order');
    subscriptionOf(exchange).openList(new IdList(exchange.user.home, name, domain, filter, sorting));
    return {};
  });
  post('objects/sse/tree', (exchange) => {
    allowOnly(exchange.params, 'name', 'domain', 'filter');
    const { name, domain, filter } = listParamsIn(exchange.params);
    subscriptionOf(exchange).openList(new SystemTrees(exchange.user.home, name, domain, filter));
    return {};
  });
  post('objects/sse/lists/close', (exchange) => {
    allowOnly(exchange.params, 'name');
    subscriptionOf(exchange).closeList(listNameIn(exchange.params));
    return {};
  });
  post('objects/query', ({ user, params }) => {
    allowOnly(params, 'filter', 'fields');
    const filter = optionalMap(params.filter);
    // Here the domain is a member of the filter and not a parameter beside it, as it is for lists,
    // so its name is passed to the check.
    checkV4Filter(filter, 'domain');
    const matches = select(user.home, domainIn(filter), filter);
    const fields = textsIn(params.fields);
    // The id is picked whatever the client asks for; naming it again in `fields` makes no
    // difference. A field that the object lacks gets the value undefined.
    const pick = (object: JsonMap) => Object.fromEntries(['id', ...fields].map((name) => [name, object[name]]));
    return { objects: new Map(matches.map((object) => [Number(object.id), pick(object)])) };
  });
}

/** Sends the state of the account, then its changes. */
function followAccount(subscription: Subscription) {
  const { user } = subscription;
  const { home } = user;
  const currentCounts = () => ({ attention: attentionOf(home), filters: filterCounts(home) });
  // Taken before the first message, which contains them, so the first comparison starts from what
  // the client has.
  let lastCounts = currentCounts();
  subscription.send('add', {
    ...lastCounts,
    settings: settingsOf(user),
    access: waitingPeople(user),
    commands: home.commands,
    processes: home.processes,
  });
  const unwatch = home.watch((event) => {
    // An event about running commands or processes goes out as it is, and the return skips the
    // recount for it.
    const running = runningEvent(home, event);
    if (running) return subscription.send(...running);
    if (!canChangeLists(event, countedMembers)) return;
    const counts = currentCounts();
    // Compared as JSON text, because the filters are built anew each time and would never be
    // identical as objects. If only the attention count goes from 2 to 3, the update is {
    // attention: 3 }.
    const changedCounts = Object.entries(counts).filter(
      ([name, value]) => toJsonText(value) !== toJsonText(lastCounts[name as keyof typeof lastCounts]),
    );
    lastCounts = counts;
    if (changedCounts.length) subscription.send('update', Object.fromEntries(changedCounts));
  });
  // Leaves ending the watch to the subscription, under a name of its own.
  subscription.setCleanup('account', unwatch);
}

export const attentionOf = (home: Home) => select(home, 'all', { attention: true }).length;
const filterCounts = (home: Home) => ({ devices: filtersOf(home, 'devices'), programs: filtersOf(home, 'programs') });

/** The parameters that lists and trees have in common. */
function listParamsIn(params: JsonMap): { name: string; domain: Domain; filter: JsonMap } {
  const filter = optionalMap(params.filter);
  checkV4Filter(filter);
  return { name: listNameIn(params), domain: domainIn(params), filter };
}

function listNameIn({ name }: JsonMap): string {
  // Allows 1 to 64 ASCII letters, digits, underscores, dots and hyphens, so an empty name is
  // refused.
  if (typeof name !== 'string' || !/^[\w.-]{1,64}$/.test(name)) throw refuse('invalidParameters');
  return name;
}

function domainIn({ domain }: JsonMap): Domain {
  if (domain !== 'devices' && domain !== 'programs' && domain !== 'all') throw refuse('invalidParameters');
  return domain;
}

/**
 * Only a missing value becomes an empty map. The default doesn't apply to null, which has to pass
 * the check like any other value.
 */
function optionalMap(value: Json = {}): JsonMap {
  if (!isJsonMap(value)) throw refuse('invalidParameters');
  return value;
}

/**
 * Unlike a filter, the list is required: undefined is refused, while an empty array passes.
 */
function textsIn(value: Json | undefined): string[] {
  if (!Array.isArray(value) || !value.every((text) => typeof text === 'string')) throw refuse('invalidParameters');
  return value;
}
