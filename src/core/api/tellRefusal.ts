import type { Notices } from '../notices';
import { StaleAnswer } from '../turns';
import { AccountMovedFailure, failureDetails, GatewayFailure } from './errors';
import { failureText, refusalNotice } from './errorTexts';

/** Why the old cabinet hasn't done what it was asked for. What a gateway says in its place is nothing for the user. */
function refusalOf(failure: unknown): { title: string; details?: string } {
  const answer = failure instanceof GatewayFailure ? undefined : failureDetails(failure);
  return answer ? refusalNotice(answer) : { title: failureText(failure) };
}

export const refusalText = (failure: unknown): string => refusalOf(failure).title;

/** Of an account that has moved to the new cabinet the app tells by itself. */
export function tellRefusal(notices: Notices, failure: unknown): void {
  if (failure instanceof StaleAnswer || failure instanceof AccountMovedFailure) return;
  notices.show({ ...refusalOf(failure), tone: 'error' });
}
