import { logLine } from '../../../core/log/logLine';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const BrandWelcome = lazy(() => import('../../../features/brand/BrandWelcome'));

const pause = 10_000;

/** The phone may still show another brand's icon. That is told once a run, and not at once. */
export default function beginBrandWelcome({ app, navigator }: Services): () => void {
  const { platform, theme, prompts } = app;
  let isOver = false;
  const welcome = async () => {
    const shown = await platform.branding.shown();
    if (shown === undefined || shown === theme.brand.key) return;
    await prompts.inTurn(async () => {
      if (!isOver && prompts.tellOnce('brand')) await navigator.sheet(BrandWelcome, {});
    });
  };
  const timer = setTimeout(() => {
    welcome().catch((failure: unknown) => logLine(`branding: ${failure}`));
  }, pause);
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
