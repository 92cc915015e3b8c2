import { failureDetails } from '../core/api/errors';
import { failureText, refusalNotice } from '../core/api/errorTexts';
import type { Notices } from '../core/notices';
import { StaleAnswer } from '../core/turns';

/** Shows why the old cabinet hasn't done what it was asked for. */
export function tellRefusal(notices: Notices, failure: unknown): void {
  if (failure instanceof StaleAnswer) return;
  const answer = failureDetails(failure);
  notices.show({ ...(answer ? refusalNotice(answer) : { title: failureText(failure) }), tone: 'error' });
}
