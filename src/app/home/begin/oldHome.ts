import { AccountMovedFailure } from '../../../core/api/errors';
import type { App } from '../../../core/app';
import { moveOfferMessage, offeredAddressIn } from '../../../core/auth/movedAccount';
import { logLine } from '../../../core/log/logLine';
import type { Services } from '../../../ui/services';

/** In the old cabinet: reminds the user of low batteries, and offers the new cabinet to accounts that may use it. */
export default function beginOldHome({ app, navigator }: Services): void | (() => void) {
  const { access, login, messages, prompts, session, settings } = app;
  if (access.cabinet !== 'old') return;
  let isOver = false;
  // A sign-in in this run has already brought the answer.
  const offerRenewed = session.counter ? undefined : renewOffer(app);
  const showReminders = async () => {
    const { remindOfBatteries } = await import('../../../controls/old/remindOfBatteries');
    if (!isOver) await remindOfBatteries({ app, navigator });
    await offerRenewed;
    const isDue = await prompts.isDue('newCabinet', { isDemo: session.isDemo, hasPaidTariff: false });
    const { moveUrl } = settings.current;
    if (isOver || !isDue || moveUrl === undefined) return;
    await messages.show(moveOfferMessage(), {
      shown: () => prompts.postpone('newCabinet'),
      action: () => void login.moveTo(moveUrl),
    });
  };
  prompts.showInTurn(showReminders).catch((failure: unknown) => logLine(`Start of the old home: ${failure}`));
  return () => {
    isOver = true;
  };
}

/** Asks the cloud again whether the account may use the new cabinet. */
async function renewOffer({ oldCabinet, settings }: App): Promise<void> {
  try {
    const answer = await oldCabinet.legacyRequest('user/check-user', { quiet: true, timeout: 5000 });
    if (answer.success === true) await settings.change({ moveUrl: offeredAddressIn(answer) });
  } catch (failure) {
    // The user is told of the move at once, and has nothing to choose any more.
    if (failure instanceof AccountMovedFailure) await settings.change({ moveUrl: undefined });
    logLine(`Offer of the new cabinet: ${failure}`);
  }
}
