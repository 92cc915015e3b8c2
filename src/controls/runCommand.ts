import type { JsonMap } from '../core/json/json';
import type { Notices } from '../core/notices';
import type { CloudObject } from '../core/objects/cloudObject';
import { commandFailureText } from '../core/objects/commandResults';

/** Sends a command that changes no value, unless one with the same key is on its way. Its failure is shown. */
export async function runCommand(
  object: CloudObject,
  notices: Notices,
  command: number,
  key: string,
  data: JsonMap = {},
): Promise<void> {
  if (object.isPathPending(key)) return;
  try {
    await object.sendObjectCommand(command, data, new Set([key]));
  } catch (failure) {
    notices.show({ title: commandFailureText(failure), tone: 'error' });
  }
}
