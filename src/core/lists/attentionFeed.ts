/*
 * Extends the listed rows with the systems they belong to, and shares the listed ids through the
 * session. An included system has few fields and no state, unless it is listed itself.
 */
import { runInAction } from 'mobx';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import type { ChannelEvent } from '../realtime/channel';
import { RowFeed } from './rowFeed';

const systemFields = ['name', 'type', 'serial_number'];

/** Delivers the objects that need attention, with their systems for the names. */
export class AttentionFeed extends RowFeed {
  override close(): void {
    super.close();
    this.setListed([]);
  }

  protected override handleEvent(event: ChannelEvent): void {
    if (event.type.startsWith('list')) {
      // With `awaited` set, the next complete refresh reports a whole snapshot instead of the
      // differences.
      this.setListed(this.list.ids);
      // A system included for its name may need attention itself now.
      this.awaited = 'objects';
    }
    super.handleEvent(event);
  }

  /**
   * A row that moves to another system needs that system in the snapshot.
   */
  protected override affectsOthers(_id: number, members: ReadonlySet<string>): boolean {
    return members.has('system_id');
  }

  /**
   * Rows 33 and 34 of system 412 give 33, 34, 412. A row whose document hasn't arrived adds no
   * system yet.
   */
  protected override ids(): readonly number[] {
    const ids = super.ids();
    const systems = ids.map((id) => readJsonPath(['system_id'], this.documents.get(id), 'integer'));
    return [...new Set([...ids, ...systems.filter((id) => id !== undefined)])];
  }

  protected override fieldsOf(id: number): readonly string[] {
    return this.list.ids.includes(id) ? super.fieldsOf(id) : systemFields;
  }

  protected override copyOf(ids: readonly number[]): JsonMap {
    const objects = super.copyOf(ids);
    // The system may have needed attention before.
    for (const id of ids) if (!this.list.ids.includes(id)) Object.assign(objects[id]!, { state: null });
    return objects;
  }

  private setListed(ids: readonly number[]) {
    runInAction(() => (this.session.listedAttention = new Set(ids)));
  }
}
