import type { Json } from '../../src/core/json/json';
import { type AnswerMap, allowOnly, idsIn, refuse, toJsonText } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { canChangeLists, type Home, runningEvent } from '../home';
import { checkV4Filter, countedMembers, type Domain, filtersOf, select } from '../selection';
import { waitingPeople } from './people';
import { settingsOf } from './userSettings';

const domains: Json[] = ['devices', 'programs', 'all'];
const onlyV4 = { version: 'v4' } as const;

/** The v4 streams of an account and of its pages, and the requests that add objects and lists to them. */
export function live(cloud: Cloud) {
  cloud.newCabinet(
    'GET',
    'sse/session',
    (exchange) =>
      cloud.streams.resume(exchange, (subscription) => {
        const { user } = subscription;
        const { home } = user;
        const currentCounts = () => ({ attention: attentionOf(home), filters: filterCounts(home) });
        let lastCounts = currentCounts();
        subscription.send('add', {
          ...lastCounts,
          settings: settingsOf(user),
          access: waitingPeople(user),
          commands: home.commands,
          processes: home.processes,
        });
        subscription.setCleanup(
          'account',
          home.watch((event) => {
            const running = runningEvent(home, event);
            if (running) return subscription.send(...running);
            if (!canChangeLists(event, countedMembers)) return;
            const counts = currentCounts();
            const changedCounts = Object.entries(counts).filter(
              ([name, value]) => toJsonText(value) !== toJsonText(lastCounts[name as keyof typeof lastCounts]),
            );
            lastCounts = counts;
            if (changedCounts.length) subscription.send('update', Object.fromEntries(changedCounts));
          }),
        );
      }),
    onlyV4,
  );
  cloud.newCabinet('GET', 'sse/page', (exchange) => cloud.streams.resume(exchange, () => {}), onlyV4);

  const subscriptionOf = (exchange: Exchange) => cloud.streams.subscriptionOf(exchange);
  cloud.newCabinet(
    'POST',
    'objects/sse/add',
    (exchange) => {
      const { filter, fields } = exchange.params as { filter?: { ids?: Json }; fields?: Json };
      return { missing: subscriptionOf(exchange).addObjects(idsIn(filter?.ids), textsIn(fields)) };
    },
    onlyV4,
  );
  cloud.newCabinet(
    'POST',
    'objects/sse/remove',
    (exchange) => {
      subscriptionOf(exchange).removeObjects(idsIn(exchange.params.ids));
      return {};
    },
    onlyV4,
  );
  for (const form of ['ids', 'tree'])
    cloud.newCabinet(
      'POST',
      `objects/sse/${form}`,
      (exchange) => {
        allowOnly(exchange.params, 'name', 'domain', 'filter', 'sorting');
        const { name, domain, filter, sorting } = exchange.params as Record<string, AnswerMap>;
        checkV4Filter(filter as never);
        allowOnly((sorting as never) ?? {}, 'order_by', 'order');
        if (!/^[\w.-]{1,64}$/.test(String(name)) || !domains.includes(domain as never))
          return refuse('invalidParameters');
        if (form === 'tree' && sorting) return refuse('invalidParameters');
        subscriptionOf(exchange).openList(String(name), {
          domain: domain as unknown as Domain,
          filter: filter as never,
          sorting: sorting as never,
          isTree: form === 'tree',
        });
        return {};
      },
      onlyV4,
    );
  cloud.newCabinet(
    'POST',
    'objects/sse/lists/close',
    (exchange) => {
      subscriptionOf(exchange).closeList(String(exchange.params.name));
      return {};
    },
    onlyV4,
  );
  cloud.newCabinet(
    'POST',
    'objects/query',
    ({ user, params }) => {
      allowOnly(params, 'filter', 'fields');
      const { filter, fields } = params as { filter: Record<string, Json>; fields?: Json };
      checkV4Filter(filter, 'domain');
      if (!domains.includes(filter.domain!)) return refuse('invalidParameters');
      const matches = select(user.home, filter.domain as Domain, filter);
      const fieldNames = textsIn(fields);
      return {
        objects: new Map(
          matches.map((object) => [
            Number(object.id),
            { id: object.id, ...Object.fromEntries(fieldNames.map((name) => [name, object[name]])) },
          ]),
        ),
      };
    },
    onlyV4,
  );
}

export const attentionOf = (home: Home) => select(home, 'all', { attention: true }).length;
const filterCounts = (home: Home) => ({ devices: filtersOf(home, 'devices'), programs: filtersOf(home, 'programs') });

function textsIn(value: Json | undefined): string[] {
  if (!Array.isArray(value) || !value.every((text) => typeof text === 'string')) throw refuse('invalidParameters');
  return value as string[];
}
