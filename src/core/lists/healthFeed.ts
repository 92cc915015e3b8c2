import type { ChannelEvent } from '../realtime/channel';
import { cardFields } from '../realtime/liveSession';
import { RowFeed } from './rowFeed';

const fields = [...cardFields, 'settings'];

/** Delivers devices with their links. The settings of the controllers tell which links are in use. */
export class HealthFeed extends RowFeed {
  protected override handleEvent(event: ChannelEvent): void {
    const { systemIds } = this.session.account;
    // The channel passes the failure to `settleLoads`.
    if (event.type.startsWith('list')) this.channel.watch(systemIds, ['settings']).catch(() => {});
    super.handleEvent(event);
  }

  protected override fieldsOf(): readonly string[] {
    return fields;
  }
}
