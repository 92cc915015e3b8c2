import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import type { Answer, AnswerMap } from './answers';
import type { Cloud, Exchange } from './cloud';
import { updateEntries, type Home, type HomeEvent, runningEvent } from './home';
import type { Stream } from './streams';

type SendEvent = (type: string, body: AnswerMap) => void;
type Records = Map<number, JsonMap>;

/** A board, a table or a project: sections of records, some of which show an object. */
export class LiveDocument {
  private readonly watchers = new Set<SendEvent>();
  private readonly sections: Record<string, Records>;

  constructor(
    sections: string[],
    /** Returns the members that are sent beside the sections. */
    readonly extraMembers: () => AnswerMap = () => ({}),
  ) {
    this.sections = Object.fromEntries(sections.map((name) => [name, new Map()]));
  }

  records(section: string): Records {
    return this.sections[section]!;
  }

  snapshot(): AnswerMap {
    return { ...this.sections, ...this.extraMembers() };
  }

  get objectIds(): number[] {
    const records = Object.values(this.sections).flatMap((section) => [...section.values()]);
    return records.flatMap(({ object_id: id }) => (typeof id === 'number' ? [id] : []));
  }

  watch(watcher: SendEvent): () => void {
    this.watchers.add(watcher);
    return () => this.watchers.delete(watcher);
  }

  add(section: string, records: JsonMap[]) {
    for (const record of records) this.records(section).set(Number(record.id), record);
    this.notify('add', { [section]: new Map(records.map((record) => [Number(record.id), record])) });
  }

  /** Changes several records in one event. */
  change(section: string, changes: JsonMap[]) {
    const updates = changes.flatMap(({ id, ...members }) => {
      const record = this.records(section).get(Number(id));
      if (!record) return [];
      Object.assign(record, members);
      const instance = { root: section, id };
      // The last of several changed members is named by its key, the others by their paths.
      return Object.entries(members).map(([name, value], index) =>
        index > 0 && index === Object.keys(members).length - 1
          ? { instance, jsonpath: '', operation: 'add', key: name, value }
          : { instance, jsonpath: name, operation: 'update', value },
      );
    });
    if (updates.length) this.notify('update', { updates });
  }

  /** Removes records by their ids, from several sections in one event. */
  remove(idsBySection: Record<string, Json | undefined>) {
    const removedIds = Object.entries(idsBySection).flatMap(([section, ids]) => {
      const removed = (Array.isArray(ids) ? ids.map(Number) : []).filter((id) => this.records(section).delete(id));
      return removed.length ? [[section, removed]] : [];
    });
    if (removedIds.length) this.notify('remove', Object.fromEntries(removedIds));
  }

  private notify: SendEvent = (type, body) => {
    for (const watcher of this.watchers) watcher(type, body);
  };
}

/**
 * Adds the routes of a document. v3 has a stream for each, with the objects that it shows. v4 sends it on the stream of
 * the page that has asked, without the objects.
 * @param toV3 changes an event to the form that v3 has for it
 */
export function serveLiveDocument(
  cloud: Cloud,
  path: string,
  documentOf: (exchange: Exchange) => LiveDocument,
  toV3: (type: string, body: AnswerMap, document: LiveDocument) => AnswerMap = (_, body) => body,
) {
  cloud.stream(
    `sse/${path}`,
    (stream) => {
      const document = documentOf(stream.exchange);
      const { home } = stream.user;
      const shownIds = new Set(relatedIdsOf(home, document));
      stream.send('create', {
        ...document.snapshot(),
        objects: objectsById(home, [...shownIds]),
        commands: home.commands,
        processes: home.processes,
      });
      const unsubscribers = [
        document.watch((type, body) => sendDocumentEvent(stream, document, shownIds, type, toV3(type, body, document))),
        home.watch((event) => sendObjectEvent(stream, shownIds, event)),
      ];
      return () => unsubscribers.forEach((unsubscribe) => unsubscribe());
    },
    { version: 'v3' },
  );
  cloud.newCabinet(
    'GET',
    path,
    (exchange) => {
      const subscription = cloud.streams.subscriptionOf(exchange);
      const document = documentOf(exchange);
      subscription.send('add', document.snapshot());
      subscription.setCleanup(
        new URL(exchange.request.url).pathname,
        document.watch((type, body) => subscription.send(type, body)),
      );
      return {};
    },
    { version: 'v4' },
  );
}

const objectsById = (home: Home, ids: number[]): Answer => new Map(ids.map((id) => [id, home.objects.get(id)]));

/** The ids of the records' objects, of their systems and of their children. */
function relatedIdsOf(home: Home, document: LiveDocument): number[] {
  const ids = document.objectIds.flatMap((id) => {
    const object = home.objects.get(id);
    const children = isJsonMap(object?.dashboard) ? object.dashboard.children : [];
    return object ? [id, object.system_id, ...(Array.isArray(children) ? children : [])] : [];
  });
  return [...new Set(ids.map(Number))].filter((id) => home.objects.has(id));
}

/** Sends an event of a document, with the objects that it shows now, and the ids of those that it no longer shows. */
function sendDocumentEvent(
  stream: Stream,
  document: LiveDocument,
  shownIds: Set<number>,
  type: string,
  body: AnswerMap,
) {
  const { home } = stream.user;
  const relatedIds = relatedIdsOf(home, document);
  const newIds = relatedIds.filter((id) => !shownIds.has(id));
  const goneIds = [...shownIds].filter((id) => !relatedIds.includes(id));
  for (const id of newIds) shownIds.add(id);
  for (const id of goneIds) shownIds.delete(id);

  const newObjects = newIds.length ? { objects: objectsById(home, newIds) } : undefined;
  if (type === 'add') stream.send('add', { ...body, ...newObjects });
  else {
    stream.send(type, body);
    if (newObjects) stream.send('add', newObjects);
  }
  if (goneIds.length) stream.send('remove', { objects: goneIds });
}

function sendObjectEvent(stream: Stream, shownIds: Set<number>, event: HomeEvent) {
  if (event.type === 'add' || !shownIds.has(event.id)) return;
  if (event.type === 'update') stream.send('update', { updates: updateEntries(event.id, event.updates) });
  if (event.type === 'remove' && shownIds.delete(event.id)) stream.send('remove', { objects: [event.id] });
  const running = runningEvent(stream.user.home, event);
  if (running) stream.send(...running);
}

export const nextId = (records: Iterable<number>) => Math.max(0, ...records) + 1;
