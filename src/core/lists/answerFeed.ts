/*
 * Turns the answer to a request into one "create" event. `load` keeps all accepted rows, not just
 * the reported ones, so a higher limit can be served without another request. Each load takes a
 * turn, and one whose turn is over when its answer arrives neither stores nor reports anything.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { FormatFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder, putMember } from '../json/order';
import { type Turn, Turns } from '../turns';
import type { ApplyEvent, Feed } from './feeds';
import { pagination } from './listRequest';

/** A feed from a plain request. It doesn't change until the next load, and further rows are available at once. */
export class AnswerFeed implements Feed {
  /** Whether the last request has failed. */
  isLost = false;
  readonly hash = undefined;
  private limit = 0;
  private rows: [string, Json][] | undefined;
  private readonly turns = new Turns();

  constructor(
    private readonly request: () => Promise<JsonMap>,
    private readonly apply: ApplyEvent,
    private readonly accepts: (object: Json) => boolean = () => true,
  ) {
    makeObservable(this, { isLost: observable });
  }

  async load(limit = Infinity): Promise<void> {
    const turn = this.turns.next();
    // The stored rows serve a growing limit only: after `load(20)`, `load(40)` reuses them, while
    // a second `load(40)` sends a request.
    const loadedRows = limit > this.limit ? this.rows : undefined;
    this.limit = limit;
    const rows = loadedRows ?? (await this.fetch(turn));
    if (turn.isOver) return;
    this.rows = rows;
    const objects: JsonMap = {};
    for (const [id, object] of rows.slice(0, limit)) putMember(objects, id, object);
    runInAction(() => {
      this.isLost = false;
      // With 25 rows and a limit of 20, 20 are reported and the pagination is told that more
      // exist.
      this.apply('create', { objects, pagination: pagination(rows.length > limit) });
    });
  }

  /** Has the next load send a request again. */
  forget(): void {
    this.rows = undefined;
  }

  async open(): Promise<void> {}

  close(): void {
    this.turns.stop();
  }

  /**
   * An answer without a map of objects counts as a failed request too. A failure always reaches
   * the caller, but sets `isLost` only while the turn is current.
   */
  private async fetch(turn: Turn): Promise<[string, Json][]> {
    try {
      const { objects } = await this.request();
      if (!isJsonMap(objects)) throw new FormatFailure('Expected a map of objects');
      return entriesInOrder(objects).filter(([, object]) => this.accepts(object));
    } catch (failure) {
      if (!turn.isOver) runInAction(() => (this.isLost = true));
      throw failure;
    }
  }
}
