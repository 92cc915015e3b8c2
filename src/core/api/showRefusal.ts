import type { Notices } from '../notices';
import { StaleAnswer } from '../turns';
import { AccountMovedFailure, failureDetails, GatewayFailure } from './errors';
import { failureText, refusalNotice } from './errorTexts';

/** Why the old cabinet refused. The answer of a gateway in its place would mean nothing to the user. */
function refusalOf(failure: unknown): { title: string; details?: string } {
  const answer = failure instanceof GatewayFailure ? undefined : failureDetails(failure);
  return answer ? refusalNotice(answer) : { title: failureText(failure) };
}

export const refusalText = (failure: unknown): string => refusalOf(failure).title;

/** The app itself reports an account that has moved. */
export function showRefusal(notices: Notices, failure: unknown): void {
  if (failure instanceof StaleAnswer || failure instanceof AccountMovedFailure) return;
  notices.show({ ...refusalOf(failure), tone: 'error' });
}
