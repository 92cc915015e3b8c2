import type { Json, JsonMap } from '../../json/json';
import { setJsonAtPath } from '../../json/write';
import { settingsCommand } from '../../model/commandCodes';
import type { CloudObject } from '../../objects/cloudObject';

/** Values by their dotted paths. */
export type Values = Readonly<Record<string, Json>>;

/** `sendSettings` for one value. */
export const sendSetting = (object: CloudObject, command: number, path: string, value: Json, shown?: Values) =>
  sendSettings(object, command, { [path]: value }, shown);

/**
 * Sends new values in one command and returns its id. Settings that a programme stores in its circuits are sent to each
 * circuit.
 * @param values new values by their path in the command's data
 * @param shownValues optimistic values by their path in the object
 */
export async function sendSettings(
  object: CloudObject,
  command: number,
  values: Values,
  shownValues: Values = {},
): Promise<string> {
  object.requireSystemAvailable();
  const paths = Object.keys(values);
  if (!paths.every((path) => path)) throw new RangeError('A setting without a path');

  const { circuits } = object;
  const isInCircuits = (path: string) => command === settingsCommand && !!circuits?.holds(path);
  if (circuits && paths.some(isInCircuits)) {
    const circuitCommands = circuits.write(pick(values, isInCircuits), pick(shownValues, isInCircuits));
    const isOwn = (path: string) => !isInCircuits(path);
    const ownCommand =
      paths.some(isOwn) && sendSettings(object, command, pick(values, isOwn), pick(shownValues, isOwn));
    return (await Promise.all([circuitCommands, ownCommand]))[0];
  }

  const data: JsonMap = {};
  for (const path of paths) setJsonAtPath(data, path.split('.'), values[path]!);
  return object.sendObjectCommand(command, data, new Set(paths), { ...shownValues });
}

/** Tells the user why a change wasn't sent, even if its page has closed the object in the meantime. */
export function notifyUnsent(object: CloudObject, sent: Promise<unknown>): void {
  const { control } = object;
  sent.catch((failure) => control?.notifyUnsaved(failure));
}

function pick(values: Values, isWanted: (path: string) => boolean): JsonMap {
  return Object.fromEntries(Object.entries(values).filter(([path]) => isWanted(path)));
}
