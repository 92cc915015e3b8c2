import {
  apiErrorCode,
  ConnectionFailure,
  DoubtFailure,
  failureDetails,
  FormatFailure,
  GatewayFailure,
  RightsFailure,
  SessionFailure,
  TimeoutFailure,
} from '../api/errors';
import { describeAnswer, failureText, shortCodeText } from '../api/errorTexts';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { maskSecrets } from '../log/mask';
import { makeBackupCommand, restoreBackupCommand, settingsCommand } from '../model/commandCodes';
import type { Notice } from '../notices';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';

/** The object's controller is synchronising with the cloud and takes no commands. */
export class SystemUnavailableError extends Error {
  override readonly name = 'SystemUnavailableError';
  constructor() {
    super(translate('app.systemSyncing'));
  }
}

const done = 0;
const alreadyDone = 0x20005;
/** The controller has accepted settings that it can't check yet, or a backup without any difference. */
const accepted = 0x40002;
/** The commands for which `accepted` is a success. */
const commandsDoneOnceAccepted: readonly (number | undefined)[] = [
  settingsCommand,
  makeBackupCommand,
  restoreBackupCommand,
];

const refusals: Readonly<Record<number, string>> = {
  0x20001: 'Система не ответила вовремя',
  0x20002: 'Неверный пароль',
  0x20003: 'Система не нашла объект команды',
  0x20004: 'Система отклонила команду: сейчас её выполнить нельзя',
  0x20006: 'Система не на связи',
  0x20007: 'Система ещё синхронизируется, повторите позже',
  0x20008: 'Система не зарегистрирована',
  0x20009: 'Сбой при выполнении команды',
  0x2000a: 'Для обновления подключите аккумулятор к системе',
  0x30001: 'Система занята, повторите команду позже',
};

export function resultCode(result: Json): number | undefined {
  return isJsonMap(result) && typeof result.code === 'number' ? result.code : undefined;
}

/** Whether a controller has carried out a command or had nothing to do. */
export function isSuccess(command: number | undefined, result: Json): boolean {
  const code = resultCode(result);
  return code === done || code === alreadyDone || (code === accepted && commandsDoneOnceAccepted.includes(command));
}

/** The notice about the result of the user's command; undefined if the result is visible anyway. */
export function resultNotice(command: number | undefined, commandId: string, result: Json): Notice | undefined {
  const code = resultCode(result);
  if (isSuccess(command, result)) {
    const isNoop = code === alreadyDone && command !== settingsCommand;
    return isNoop ? { title: translate('Уже выполнено'), tone: 'neutral' } : undefined;
  }
  const codeText = code === undefined ? translate('не указан') : `0x${code.toString(16)}`;
  const refusalText = code !== undefined && Object.hasOwn(refusals, code) ? translate(refusals[code]!) : undefined;
  return {
    title: refusalText ?? translate('{}, код: {}', reasonIn(result) ?? translate('Команда отклонена'), codeText),
    details: `command_id: ${commandId}, code: ${codeText}`,
    tone: 'error',
  };
}

/** Failures whose own messages are meant for developers. */
const technical = [ConnectionFailure, TimeoutFailure, DoubtFailure, FormatFailure, GatewayFailure];

/** One line that tells the user why a command or a change failed. */
export function commandFailureText(error: unknown): string {
  if (technical.some((kind) => error instanceof kind)) return failureText(error);
  const answer = failureDetails(error);
  if (!answer) {
    const text = error instanceof Error ? error.message : String(error);
    return text.trim() ? text : translate('Команда не отправлена: причина не указана');
  }
  const code = apiErrorCode(answer);
  const reason = reasonIn(answer) ?? (code === undefined ? undefined : shortCodeText(code));
  if (reason !== undefined) return reason;
  if (error instanceof SessionFailure) return translate('Требуется повторный вход');
  if (error instanceof RightsFailure) return translate('Нет прав на выполнение команды');
  return (
    describeAnswer(answer, 'new').trim() ||
    translate('Сервер отклонил команду: {}', JSON.stringify(maskSecrets(answer)))
  );
}

/** Tells the user that a change wasn't saved, unless it belongs to an earlier account. */
export function notifyUnsaved(failure: unknown, notify: (notice: Notice) => void): void {
  if (failure instanceof StaleAnswer) return;
  const title = commandFailureText(failure);
  notify({ title, details: translate('Не удалось сохранить изменение'), tone: 'error' });
}

/** The reason that the cloud or the controller gives for a refusal. */
function reasonIn(answer: Json): string | undefined {
  if (!isJsonMap(answer)) return undefined;
  const { payload } = answer;
  const reasons = [payload, ...reasonsIn(payload), ...reasonsIn(answer)];
  return reasons.find((text): text is string => typeof text === 'string' && text.trim() !== '')?.trim();
}

function reasonsIn(part: Json | undefined): (Json | undefined)[] {
  return isJsonMap(part) ? ['message', 'reason', 'detail', 'details'].map((key) => (part as JsonMap)[key]) : [];
}
