import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import type { Answer, AnswerMap } from './answers';
import type { Cloud, Exchange } from './cloud';
import { entriesFor, type Home, type HomeEvent, runningEvent } from './home';

type Send = (type: string, body: AnswerMap) => void;
type Records = Map<number, JsonMap>;

/** A board, a table or a project: sections of records, some of which show an object. */
export class LiveDocument {
  private readonly watchers = new Set<Send>();
  private readonly sections: Record<string, Records>;

  constructor(
    sections: string[],
    /** Returns the members that are sent beside the sections. */
    readonly extra: () => AnswerMap = () => ({}),
  ) {
    this.sections = Object.fromEntries(sections.map((name) => [name, new Map()]));
  }

  records(section: string): Records {
    return this.sections[section]!;
  }

  whole(): AnswerMap {
    return { ...this.sections, ...this.extra() };
  }

  get objectIds(): number[] {
    const records = Object.values(this.sections).flatMap((section) => [...section.values()]);
    return records.flatMap(({ object_id: id }) => (typeof id === 'number' ? [id] : []));
  }

  watch(watcher: Send): () => void {
    this.watchers.add(watcher);
    return () => this.watchers.delete(watcher);
  }

  add(section: string, records: JsonMap[]) {
    for (const record of records) this.records(section).set(Number(record.id), record);
    this.tell('add', { [section]: new Map(records.map((record) => [Number(record.id), record])) });
  }

  /** Changes several records in one event. */
  change(section: string, changes: JsonMap[]) {
    const updates = changes.flatMap(({ id, ...members }) => {
      const record = this.records(section).get(Number(id));
      if (!record) return [];
      Object.assign(record, members);
      const instance = { root: section, id };
      // The last of several changed members is named by its key, the others by their paths.
      return Object.entries(members).map(([name, value], at) =>
        at > 0 && at === Object.keys(members).length - 1
          ? { instance, jsonpath: '', operation: 'add', key: name, value }
          : { instance, jsonpath: name, operation: 'update', value },
      );
    });
    if (updates.length) this.tell('update', { updates });
  }

  /** Removes records by their ids, from several sections in one event. */
  remove(ids: Record<string, Json | undefined>) {
    const gone = Object.entries(ids).flatMap(([section, named]) => {
      const found = (Array.isArray(named) ? named.map(Number) : []).filter((id) => this.records(section).delete(id));
      return found.length ? [[section, found]] : [];
    });
    if (gone.length) this.tell('remove', Object.fromEntries(gone));
  }

  private tell: Send = (type, body) => {
    for (const watcher of this.watchers) watcher(type, body);
  };
}

/**
 * Adds the routes of a picture. v3 has a stream for each, with the objects that it shows. v4 sends it on the stream of
 * the page that has asked, without the objects.
 * @param reword changes an event to the form that v3 has for it
 */
export function serveLiveDocument(
  cloud: Cloud,
  path: string,
  pictureOf: (exchange: Exchange) => LiveDocument,
  reword: (type: string, body: AnswerMap, picture: LiveDocument) => AnswerMap = (_, body) => body,
) {
  cloud.stream(
    `sse/${path}`,
    (stream) => {
      const picture = pictureOf(stream.exchange);
      const { home } = stream.user;
      const shown = new Set(relatedTo(home, picture));
      stream.send('create', {
        ...picture.whole(),
        objects: documents(home, [...shown]),
        commands: home.commands,
        processes: home.processes,
      });
      const endings = [
        picture.watch((type, plainBody) => {
          const body = reword(type, plainBody, picture);
          const related = relatedTo(home, picture);
          const come = related.filter((id) => !shown.has(id));
          const gone = [...shown].filter((id) => !related.includes(id));
          stream.send(type, type === 'add' && come.length ? { ...body, objects: documents(home, come) } : body);
          if (type !== 'add' && come.length) stream.send('add', { objects: documents(home, come) });
          if (gone.length) stream.send('remove', { objects: gone });
          for (const id of come) shown.add(id);
          for (const id of gone) shown.delete(id);
        }),
        home.watch((event) => sendObjects(stream.send.bind(stream), home, shown, event)),
      ];
      return () => endings.forEach((end) => end());
    },
    { version: 'v3' },
  );
  cloud.newCabinet(
    'GET',
    path,
    (exchange) => {
      const subscription = cloud.streams.subscriptionOf(exchange);
      const picture = pictureOf(exchange);
      subscription.send('add', picture.whole());
      subscription.keep(
        new URL(exchange.request.url).pathname,
        picture.watch((type, body) => subscription.send(type, body)),
      );
      return {};
    },
    { version: 'v4' },
  );
}

const documents = (home: Home, ids: number[]): Answer => new Map(ids.map((id) => [id, home.objects.get(id)]));

/** The ids of the records' objects, of their systems and of their children. */
function relatedTo(home: Home, picture: LiveDocument): number[] {
  const ids = picture.objectIds.flatMap((id) => {
    const object = home.objects.get(id);
    const children = isJsonMap(object?.dashboard) ? object.dashboard.children : [];
    return object ? [id, object.system_id, ...(Array.isArray(children) ? children : [])] : [];
  });
  return [...new Set(ids.map(Number))].filter((id) => home.objects.has(id));
}

function sendObjects(send: Send, home: Home, shown: Set<number>, event: HomeEvent) {
  if (event.type === 'add' || !shown.has(event.id)) return;
  if (event.type === 'update') send('update', { updates: entriesFor(event.id, event.updates) });
  if (event.type === 'remove' && shown.delete(event.id)) send('remove', { objects: [event.id] });
  const running = runningEvent(home, event);
  if (running) send(...running);
}

export const nextId = (records: Iterable<number>) => Math.max(0, ...records) + 1;
