import { cardFields } from '../realtime/liveSession';
import { RowFeed } from './rowFeed';

const fields = [...cardFields, 'settings'];

/** Devices with what connects them. By which links a controller may do so is one of its settings, which the session has. */
export class HealthFeed extends RowFeed {
  protected override fieldsOf(): readonly string[] {
    return fields;
  }
}
