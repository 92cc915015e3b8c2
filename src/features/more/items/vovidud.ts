import type { ItemHandler } from '../../../controls/settingsForm/form';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** For developers: tests whether the phone's native code for cameras responds. */
export default ({ app }: Services): ItemHandler => {
  const { cameras } = app.platform;
  const test = () =>
    void cameras?.show('UID', 'PASSWORD').catch((failure: unknown) => logLine(`Camera test: ${failure}`));
  return { onPress: cameras && test };
};
