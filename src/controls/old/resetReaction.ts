import { Commands } from '../../core/api/old/commands';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { translate } from '../../core/texts/translate';
import type { Services } from '../../ui/services';
import { showFailure } from '../showFailure';

/** A reaction of this many seconds lasts until it is reset. */
export const untilReset = 65_535;

/** Resets a reaction that would otherwise never end. */
export async function resetReaction({ app }: Pick<Services, 'app'>, programme: ObjectRecord): Promise<void> {
  try {
    await new Commands(app.oldCabinet).sendCommand(programme, 'reaction_on_sensors_reset_alarm', {});
    app.notices.show({ title: translate('Command sended'), tone: 'success' });
  } catch (failure) {
    showFailure(app.notices, failure);
  }
}
