import type { Notices } from '../core/notices';
import { commandFailureText } from '../core/objects/commandResults';
import { StaleAnswer } from '../core/turns';

/** Shows why something failed, after `name` if given. Ignores stale responses, whose account is gone. */
export function showFailure(notices: Notices, failure: unknown, name?: string, textOf = commandFailureText): void {
  if (failure instanceof StaleAnswer) return;
  notices.show({ title: [name, textOf(failure)].filter(Boolean).join(': '), tone: 'error' });
}
