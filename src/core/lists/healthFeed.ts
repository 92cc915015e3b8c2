import { readJsonPath } from '../json/read';
import { typeCode } from '../model/typeCode';
import type { ChannelEvent } from '../realtime/channel';
import { cardFields } from '../realtime/liveSession';
import { RowFeed } from './rowFeed';

const fields = [...cardFields, 'settings'];

/** Delivers devices with their links. The settings of the controllers tell which links are in use. */
export class HealthFeed extends RowFeed {
  protected override handleEvent(event: ChannelEvent): void {
    const systemIds = event.type === 'update' ? [] : this.ids().filter((id) => this.isSystem(id));
    // The channel passes the failure to `settleLoads`.
    if (systemIds.length) this.channel.watch(systemIds, ['settings']).catch(() => {});
    super.handleEvent(event);
  }

  protected override fieldsOf(): readonly string[] {
    return fields;
  }

  private isSystem(id: number): boolean {
    return typeCode(readJsonPath(['type'], this.documents.get(id), 'integer') ?? -1).isSystem;
  }
}
