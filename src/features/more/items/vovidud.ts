import type { ItemHandler } from '../../../controls/settingsForm/form';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** For developers: whether the phone's code for cameras answers at all. */
export default ({ app }: Services): ItemHandler => {
  const { cameras } = app.platform;
  const test = () =>
    void cameras?.show('UID', 'PASSWORD').catch((failure: unknown) => logLine(`Camera test: ${failure}`));
  return { onPress: cameras && test };
};
