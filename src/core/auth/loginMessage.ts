import {
  apiErrorCode,
  ConfirmationPending,
  ConnectionFailure,
  DoubtFailure,
  emailUnconfirmed,
  errorCodes,
  failureCode,
  failureDetails,
  FormatFailure,
  GatewayFailure,
  httpStatusFailure,
  ServerFailure,
  TimeoutFailure,
  unknownUser,
} from '../api/errors';
import { describeAnswer, failureText, shortCodeText } from '../api/errorTexts';
import { maskSecrets } from '../log/mask';
import { translate } from '../texts/translate';
import { AdmissionFailure } from './signInCalls';

const linkExpired = 3002;
const wrongCredentials = 5000010002;

/** A message above the form of the sign-in page. */
export interface LoginMessage {
  title: string;
  details?: string;
  /** Whether to offer a new password. */
  offersRecovery?: boolean;
}

/** The old cabinet has refused an account that may be in the new one, which hasn't responded. */
export class UnsureRefusal extends ServerFailure {}

/** Why a sign-in or registration failed. */
export function failureMessage(failure: unknown): LoginMessage {
  if (failure instanceof ConnectionFailure)
    return {
      title: translate('login.noConnection'),
      details: `${translate('login.checkInternet')}\r\n${failure.message}`,
    };
  if (failure instanceof AdmissionFailure) return { title: failure.message };
  const details = failureDetails(failure);
  if (!details) return { title: failureText(failure) };
  const { http_status: status, request_id: _id, ...content } = details;
  // Some calls accept any answer; one from a gateway then has nothing but its status.
  const actualFailure = Object.keys(content).length ? failure : httpStatusFailure(Number(status));
  if (actualFailure instanceof GatewayFailure) return { title: failureText(actualFailure) };
  const answer = maskSecrets(details, 'answer');
  const title = describeAnswer(answer, 'new');
  const offersRecovery = errorCodes(answer).includes(emailUnconfirmed);
  const fallbackTitle = failure instanceof ConfirmationPending ? translate('Check your mail') : failureText(failure);
  const hint = failure instanceof UnsureRefusal ? `\n${translate('login.unsure')}` : '';
  return { title: (title || fallbackTitle) + hint, details: JSON.stringify(answer), offersRecovery };
}

/** The old cabinet reports an unknown e-mail as a wrong password, though none was typed here. */
export function unknownEmailMessage(failure: unknown): LoginMessage | undefined {
  const isUnknown = errorCodes(failureDetails(failure) ?? {}).includes(wrongCredentials);
  return isUnknown || failureCode(failure) === unknownUser ? { title: translate('login.unknownEmail') } : undefined;
}

/** Explains why a link from an e-mail, or a new password, was refused. */
export function linkFailureMessage(failure: unknown): LoginMessage {
  if (failure instanceof DoubtFailure) return { title: failureText(failure) };
  if (failure instanceof TimeoutFailure) return { title: translate('link.noAnswer') };
  if (failure instanceof ConnectionFailure) return { title: translate('link.noConnection') };
  if (failure instanceof FormatFailure) return { title: translate('link.unreadable') };
  const details = failureDetails(failure) ?? {};
  const { http_status: status } = details;
  if (apiErrorCode(details) === linkExpired || status === 410) return { title: translate('link.isOver') };
  const codeText = shortCodeText(apiErrorCode(details) ?? 0);
  if (codeText) return { title: codeText };
  return { title: typeof status === 'number' ? translate('link.serverError', status) : translate('link.refused') };
}
