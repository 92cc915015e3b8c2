import { runInAction } from 'mobx';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { RowFeed } from './rowFeed';

const systemFields = ['name', 'type', 'serial_number'];

/** Delivers the objects that need attention, with their systems for the names. */
export class AttentionFeed extends RowFeed {
  private noted: readonly number[] = [];

  override close(): void {
    super.close();
    this.note([]);
  }

  protected override refresh(): void {
    const { isLoaded, ids } = this.list;
    if (isLoaded && ids !== this.noted) {
      this.note(ids);
      // A system included for its name may need attention itself now.
      this.isDue = true;
    }
    super.refresh();
  }

  protected override affectsOthers(_id: number, members: ReadonlySet<string>): boolean {
    return !members.size || members.has('system_id');
  }

  protected override rows(limit: number): readonly number[] {
    const ids = super.rows(limit);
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

  private note(ids: readonly number[]) {
    this.noted = ids;
    runInAction(() => (this.session.listedAttention = new Set(ids)));
  }
}
