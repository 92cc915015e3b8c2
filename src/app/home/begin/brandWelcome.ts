import { logLine } from '../../../core/log/logLine';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const BrandWelcome = lazy(() => import('../../../features/brand/BrandWelcome'));

const offerDelay = 10_000;

/** Offers a restart if the phone still shows another brand's icon: once per run, after a pause. */
export default function beginBrandWelcome({ app, navigator }: Services): () => void {
  const { platform, theme, prompts } = app;
  let isOver = false;
  const welcome = async () => {
    const shownBrand = await platform.branding.currentBrand();
    if (shownBrand === undefined || shownBrand === theme.brand.key) return;
    await prompts.showInTurn(async () => {
      if (!isOver && prompts.claimOnce('brand')) await navigator.sheet(BrandWelcome, {});
    });
  };
  const timer = setTimeout(() => {
    welcome().catch((failure: unknown) => logLine(`branding: ${failure}`));
  }, offerDelay);
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
