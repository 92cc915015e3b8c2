import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const UpdateSheet = lazy(() => import('../../../features/updates/UpdateSheet'));

/** Offers a newer version of the app, once a day. */
export default function beginUpdates({ app, navigator }: Services): () => void {
  const { update, prompts } = app;
  let isOver = false;
  const offer = async () => {
    if (isOver || !update.isAvailable || !(await prompts.claim('appUpdate'))) return;
    const { installed, latest } = update;
    if (await navigator.sheet(UpdateSheet, { installed, latest })) await update.open();
  };
  void update.check().then(() => prompts.inTurn(offer));
  return () => {
    isOver = true;
  };
}
