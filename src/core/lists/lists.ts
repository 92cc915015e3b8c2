import type { JsonMap } from '../json/json';
import type { Streams } from '../realtime/eventStream';
import { Feeds, type FeedServices } from './feeds';
import {
  AttentionObjects,
  CandidateList,
  type LightChoice,
  LightObjects,
  type ListKind,
  ObjectList,
} from './objectLists';
import { SystemStates } from './systemStates';

/** Makes the live lists of one sign-in. Whoever asks for a list closes it. */
export class Lists {
  private readonly feeds: Feeds;
  private readonly states = new Map<ListKind, SystemStates>();

  constructor(streams: Streams, services: FeedServices) {
    this.feeds = new Feeds(streams, services);
  }

  objects(kind: ListKind, filters?: JsonMap): ObjectList {
    return new ObjectList(this.feeds, kind, filters);
  }

  candidates(kind: ListKind, filters: JsonMap): CandidateList {
    return new CandidateList(this.feeds, kind, filters);
  }

  attention(): AttentionObjects {
    return new AttentionObjects(this.feeds);
  }

  light(choice: LightChoice): LightObjects {
    return new LightObjects(this.feeds, choice);
  }

  /** One for all lists of a kind; it lives until the sign-out. */
  systemStates(kind: ListKind): SystemStates {
    const states = this.states.get(kind) ?? new SystemStates(this.feeds, kind);
    this.states.set(kind, states);
    return states;
  }
}
