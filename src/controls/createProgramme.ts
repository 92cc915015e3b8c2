import { ConnectionFailure, TimeoutFailure } from '../core/api/errors';
import { NoAnswer } from '../core/loading';
import type { Notice } from '../core/notices';
import type { CloudObject } from '../core/objects/cloudObject';
import { commandFailureText, resultCode } from '../core/objects/commandResults';
import { noPlace, SystemCommands } from '../core/objects/systemCommand';
import { catalogText } from '../core/texts/catalogTexts';
import { StaleAnswer } from '../core/turns';
import type { Services } from '../ui/services';

/** The families of single circuits (boiler, hot water, mixer, pump) within heating programmes. */
export const circuitFamilies: readonly number[] = [0x2007000, 0x2008000, 0x2009000, 0x200a000];

interface Wording {
  added: string;
  /** For a v3 server, which reports no result. */
  onItsWay: string;
  noRoom: string;
}

interface CreationResult {
  isAdded: boolean;
  /** Missing if the account has changed or the app was in the background. */
  notice?: Notice;
}

/** Creates a programme on a controller, or a circuit in a programme, and describes the outcome. */
export async function createProgramme(
  { app: { access, newCabinet }, hub: { live } }: Pick<Services, 'app' | 'hub'>,
  parent: CloudObject,
  type: number,
  wording: Wording,
): Promise<CreationResult> {
  try {
    const result = await new SystemCommands({ access, newCabinet, live }).createProgramme(parent, type);
    const isReported = newCabinet.version === 'v4' || 'code' in result;
    if (isReported) return describeResult(resultCode(result), wording);
    return success(wording.onItsWay, 'neutral');
  } catch (failure) {
    if (failure instanceof StaleAnswer) return { isAdded: false };
    // The app was in the background; the lists show the outcome.
    if (failure instanceof NoAnswer && failure.whenActive) return { isAdded: true };
    const isUnanswered = failure instanceof TimeoutFailure || failure instanceof ConnectionFailure;
    return refusal(isUnanswered ? catalogText('app.commandNoResult') : commandFailureText(failure));
  }
}

const success = (title: string, tone: Notice['tone'] = 'success'): CreationResult => ({
  isAdded: true,
  notice: { title, tone },
});
const refusal = (title: string): CreationResult => ({ isAdded: false, notice: { title, tone: 'error' } });

const successCode = 0;
const alreadyDoneCode = 0x20005;

const refusals = new Map([
  [0x20001, 'app.commandTimeout'],
  [0x20002, 'app.commandWrongPassword'],
  [0x20003, 'app.commandNotFound'],
  [0x20004, 'app.commandDiscarded'],
  [0x20006, 'app.commandSystemOffline'],
  [0x20007, 'app.commandSynchronizing'],
  [0x20008, 'app.commandNotRegistered'],
  [0x20009, 'app.commandFail'],
  [0x2000a, 'app.commandNeedBattery'],
  [0x30001, 'app.commandBusy'],
]);

function describeResult(code: number | undefined, { added, noRoom }: Wording): CreationResult {
  return code === successCode || code === alreadyDoneCode ? success(added) : refusal(reasonOf(code, noRoom));
}

function reasonOf(code: number | undefined, noRoom: string): string {
  if (code === undefined) return catalogText('app.commandNoResult');
  if (code === noPlace) return noRoom;
  const textKey = refusals.get(code);
  if (textKey) return catalogText(textKey);
  const codeText = catalogText('app.commandCode').replace('{code}', `0x${code.toString(16)}`);
  return `${catalogText('app.commandRejected')} (${codeText})`;
}
