import { cardFields } from '../realtime/liveSession';
import { RowFeed } from './rowFeed';

const fields = [...cardFields, 'settings'];

/** Delivers devices with their links. The settings, which the session loads anyway, tell which links are in use. */
export class HealthFeed extends RowFeed {
  protected override fieldsOf(): readonly string[] {
    return fields;
  }
}
