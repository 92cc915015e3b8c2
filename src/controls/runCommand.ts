import type { Notices } from '../core/notices';
import type { CloudObject } from '../core/objects/cloudObject';
import { showFailure } from './showFailure';

/**
 * Sends a command that changes no value, unless one with the same key is pending. Shows a failure, after `name` if
 * given.
 */
export async function runCommand(
  object: CloudObject,
  notices: Notices,
  command: number,
  key: string,
  name?: string,
): Promise<void> {
  if (object.isPathPending(key)) return;
  try {
    await object.sendObjectCommand(command, {}, new Set([key]));
  } catch (failure) {
    showFailure(notices, failure, name);
  }
}
