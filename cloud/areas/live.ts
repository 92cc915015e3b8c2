import type { Json } from '../../src/core/json/json';
import { type AnswerMap, checkNames, idsIn, refuse, toJsonText } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { changesLists, type Home, runningEvent } from '../home';
import { checkFilter, countedMembers, type Domain, filtersOf, select } from '../selection';
import { waitingPeople } from './people';
import { settingsOf } from './userSettings';

const domains: Json[] = ['devices', 'programs', 'all'];
const v4 = { version: 'v4' } as const;

/** The v4 streams of an account and of its pages, and the requests that add objects and lists to them. */
export function live(cloud: Cloud) {
  cloud.newCabinet(
    'GET',
    'sse/session',
    (exchange) =>
      cloud.streams.resume(exchange, (subscription) => {
        const { user } = subscription;
        const { home } = user;
        const counted = () => ({ attention: attentionOf(home), filters: bothFilters(home) });
        let last = counted();
        subscription.send('add', {
          ...last,
          settings: settingsOf(user),
          access: waitingPeople(user),
          commands: home.commands,
          processes: home.processes,
        });
        subscription.keep(
          'account',
          home.watch((event) => {
            const running = runningEvent(home, event);
            if (running) return subscription.send(...running);
            if (!changesLists(event, countedMembers)) return;
            const now = counted();
            const changed = Object.entries(now).filter(
              ([name, value]) => toJsonText(value) !== toJsonText(last[name as keyof typeof last]),
            );
            last = now;
            if (changed.length) subscription.send('update', Object.fromEntries(changed));
          }),
        );
      }),
    v4,
  );
  cloud.newCabinet('GET', 'sse/page', (exchange) => cloud.streams.resume(exchange, () => {}), v4);

  const subscriptionOf = (exchange: Exchange) => cloud.streams.subscriptionOf(exchange);
  cloud.newCabinet(
    'POST',
    'objects/sse/add',
    (exchange) => {
      const { filter, fields } = exchange.params as { filter?: { ids?: Json }; fields?: Json };
      return { missing: subscriptionOf(exchange).addObjects(idsIn(filter?.ids), textsIn(fields)) };
    },
    v4,
  );
  cloud.newCabinet(
    'POST',
    'objects/sse/remove',
    (exchange) => {
      subscriptionOf(exchange).removeObjects(idsIn(exchange.params.ids));
      return {};
    },
    v4,
  );
  for (const form of ['ids', 'tree'])
    cloud.newCabinet(
      'POST',
      `objects/sse/${form}`,
      (exchange) => {
        checkNames(exchange.params, 'name', 'domain', 'filter', 'sorting');
        const { name, domain, filter, sorting } = exchange.params as Record<string, AnswerMap>;
        checkFilter(filter as never);
        checkNames((sorting as never) ?? {}, 'order_by', 'order');
        if (!/^[\w.-]{1,64}$/.test(String(name)) || !domains.includes(domain as never)) return refuse(1001);
        if (form === 'tree' && sorting) return refuse(1001);
        subscriptionOf(exchange).openList(String(name), {
          domain: domain as unknown as Domain,
          filter: filter as never,
          sorting: sorting as never,
          isTree: form === 'tree',
        });
        return {};
      },
      v4,
    );
  cloud.newCabinet(
    'POST',
    'objects/sse/lists/close',
    (exchange) => {
      subscriptionOf(exchange).closeList(String(exchange.params.name));
      return {};
    },
    v4,
  );
  cloud.newCabinet(
    'POST',
    'objects/query',
    ({ user, params }) => {
      checkNames(params, 'filter', 'fields');
      const { filter, fields } = params as { filter: Record<string, Json>; fields?: Json };
      checkFilter(filter, 'domain');
      if (!domains.includes(filter.domain!)) return refuse(1001);
      const found = select(user.home, filter.domain as Domain, filter);
      const names = textsIn(fields);
      return {
        objects: new Map(
          found.map((object) => [
            Number(object.id),
            { id: object.id, ...Object.fromEntries(names.map((name) => [name, object[name]])) },
          ]),
        ),
      };
    },
    v4,
  );
}

export const attentionOf = (home: Home) => select(home, 'all', { attention: true }).length;
const bothFilters = (home: Home) => ({ devices: filtersOf(home, 'devices'), programs: filtersOf(home, 'programs') });

function textsIn(value: Json | undefined): string[] {
  if (!Array.isArray(value) || !value.every((text) => typeof text === 'string')) throw refuse(1001);
  return value as string[];
}
