import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const UpdateSheet = lazy(() => import('../../../features/updates/UpdateSheet'));

/** Offers a newer version of the app, once a day. */
export default function beginUpdates({ app, navigator }: Services): () => void {
  const { update, prompts } = app;
  let isOver = false;
  const offerUpdate = async () => {
    if (isOver || !update.isAvailable || !(await prompts.claim('appUpdate'))) return;
    const { installed: installedVersion, latestVersion } = update;
    if (await navigator.sheet(UpdateSheet, { installedVersion, latestVersion })) await update.open();
  };
  void update.check().then(() => prompts.showInTurn(offerUpdate));
  return () => {
    isOver = true;
  };
}
