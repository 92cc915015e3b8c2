import type { Motion } from '../../../ui/navigation/entry';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const UpdateSheet = lazy(() => import('../../../features/updates/UpdateSheet'));

/** Fades in while it rises a little. */
const rise: Motion = {
  away: { transform: 'translateY(6%)', opacity: '0' },
  durations: [250, 250],
  easings: ['cubic-bezier(0.215, 0.61, 0.355, 1)', 'cubic-bezier(0.42, 0, 1, 1)'],
};

/** Offers a newer version of the app, once a day. */
export default function beginUpdates({ app, navigator }: Services): () => void {
  const { update, prompts } = app;
  let isOver = false;
  const offerUpdate = async () => {
    if (isOver || !update.isAvailable || !(await prompts.claim('appUpdate'))) return;
    const { installed: installedVersion, latestVersion } = update;
    const isWanted = await navigator.sheet(UpdateSheet, { installedVersion, latestVersion }, { motion: rise });
    if (isWanted) await update.open();
  };
  void update.check().then(() => prompts.showInTurn(offerUpdate));
  return () => {
    isOver = true;
  };
}
