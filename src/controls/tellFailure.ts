import type { Notices } from '../core/notices';
import { commandFailureText } from '../core/objects/commandResults';
import { StaleAnswer } from '../core/turns';

/**
 * Shows why something failed, after its name if it has one. What was asked under an account that is gone concerns
 * nobody any more.
 */
export function tellFailure(notices: Notices, failure: unknown, name?: string, textOf = commandFailureText): void {
  if (failure instanceof StaleAnswer) return;
  notices.show({ title: [name, textOf(failure)].filter(Boolean).join(': '), tone: 'error' });
}
