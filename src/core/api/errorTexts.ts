import codeTexts from '../../../assets/errors.json';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { maskSecrets } from '../log/mask';
import { shownLanguage } from '../texts/language';
import { translate } from '../texts/translate';
import {
  apiErrorCode,
  DoubtFailure,
  errorCodes,
  FormatFailure,
  GatewayFailure,
  ServerFailure,
  SessionFailure,
  TimeoutFailure,
} from './errors';

/** One line that tells the user why a call failed. */
export function failureText(failure: unknown): string {
  if (failure instanceof SessionFailure) return translate('Sign in again to continue.');
  if (failure instanceof GatewayFailure) return translate('Unable to connect to the server. Try again.');
  if (failure instanceof ServerFailure) return errorTitle(failure.details) ?? translate('Server rejected the request.');
  if (failure instanceof DoubtFailure) return failure.hint ?? translate('failure.doubt');
  if (failure instanceof FormatFailure) return translate('Invalid server response.');
  if (failure instanceof TimeoutFailure) return translate('Server did not respond. Try again.');
  return translate('Unable to connect to the server. Try again.');
}

/** The text of an answer's short error code, or of its HTTP status. */
export function errorTitle(details: JsonMap): string | undefined {
  const code = apiErrorCode(details);
  if (code) return shortCodeText(code) ?? `${translate('Error')} ${code}`;
  const { http_status: status, message } = details;
  if (typeof status !== 'number' || status < 400) return undefined;
  return typeof message === 'string' && message.trim() ? message : `${translate('Error')} HTTP ${status}`;
}

/** Undefined for a code that the app doesn't know. */
export function shortCodeText(code: number): string | undefined {
  const key = `error.${code}`;
  const text = translate(key);
  return text === key ? undefined : text;
}

/** Describes all errors of a refused answer. Empty if an answer of the new cabinet names none. */
export function describeAnswer(answer: JsonMap, cabinet: 'old' | 'new'): string {
  const short = cabinet === 'new' && apiErrorCode(answer) ? errorTitle(answer) : undefined;
  if (short) return short;
  const lines = errorCodes(answer).map((code) => `${longCodeText(code, answer) ?? code} (${code})`);
  return lines.join('\r\n') || (errorTitle(answer) ?? (cabinet === 'old' ? answerText(answer) : ''));
}

/** For errors without a text, with a line for each value. Masked, since an answer can repeat what was sent. */
const answerText = (answer: JsonMap) => JSON.stringify(maskSecrets(answer)).replaceAll(',', '\r\n');

function longCodeText(code: number, answer: JsonMap): string | undefined {
  const texts: Record<string, { ru: string; en: string } | undefined> = codeTexts;
  return texts[code]?.[shownLanguage()].replace('{{email}}', systemOwnerIn(answer));
}

/** The account that already has the system which the user wants to add. */
export function systemOwnerIn({ exceptions }: JsonMap): string {
  const exception = Array.isArray(exceptions) ? exceptions[0] : undefined;
  return readJsonPath(['parameters', 'email'], exception, 'text') || translate('someone');
}

const viewOnly = 5000010034;
export const systemTaken = 5000010087;
const qrCodeExpired = 5000010110;
const explainedInMessage = 5000010115;
const systemInNewCabinet = 5000010119;

/** The notice for a refusal by the old cabinet. It explains some codes further than their texts do. */
export function refusalNotice(answer: JsonMap): { title: string; details: string } {
  const codes = errorCodes(answer);
  const notice = { title: describeAnswer(answer, 'old'), details: '' };
  if (codes.includes(viewOnly)) return { ...notice, details: translate('refusal.viewOnly') };
  if (codes.includes(systemInNewCabinet)) return { ...notice, title: translate('System connected to VA3') };
  if (codes.includes(qrCodeExpired)) return { ...notice, details: translate('refusal.refreshQrCode') };
  if (codes.includes(explainedInMessage)) {
    const message = readJsonPath(['message'], answer, 'text')?.trim();
    return message ? { title: message, details: '' } : { ...notice, details: answerText(answer) };
  }
  if (codes.includes(systemTaken))
    return { title: translate('refusal.systemTaken', systemOwnerIn(answer)), details: notice.title };
  return notice;
}
