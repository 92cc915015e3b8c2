import { moveOfferMessage } from '../../../core/auth/movedAccount';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** In the old cabinet: reminds of low batteries, and offers the new cabinet to whom it is open. */
export default function beginOldHome({ app, navigator }: Services): void | (() => void) {
  const { access, login, messages, prompts, session, settings } = app;
  if (access.cabinet !== 'old') return;
  let isOver = false;
  const begin = async () => {
    const { remindOfBatteries } = await import('../../../controls/old/remindOfBatteries');
    if (!isOver) await remindOfBatteries({ app, navigator });
    const isDue = await prompts.isDue('newCabinet', { isDemo: session.isDemo, hasPaidTariff: false });
    const { moveUrl } = settings.current;
    if (isOver || !isDue || moveUrl === undefined) return;
    await messages.show(moveOfferMessage(), {
      shown: () => prompts.postpone('newCabinet'),
      action: () => void login.moveTo(moveUrl),
    });
  };
  prompts.inTurn(begin).catch((failure: unknown) => logLine(`Start of the old home: ${failure}`));
  return () => {
    isOver = true;
  };
}
