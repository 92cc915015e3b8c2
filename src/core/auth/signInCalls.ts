import { apiErrorCode, classifyAnswer, ConfirmationPending, FormatFailure } from '../api/errors';
import type { AccountOptions, NewCabinetClient } from '../api/newCabinet';
import type { LegacyOptions, OldCabinetClient } from '../api/oldCabinet';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { requestLanguage } from '../texts/language';
import { bearerOptions } from './bearer';
import type { Credentials } from './credentials';

const loginLimit = 10_000;
const linkLimit = 15_000;
const demoAttempts = 3;

type Cabinet = 'old' | 'new';

/** A cabinet's answer to an accepted sign-in. */
export interface Admission {
  cabinet: Cabinet;
  address: string;
  token: string;
  isAdmin: boolean;
  answer: JsonMap;
}

/** Something is missing in an answer or a code. The message is shown to the user. */
export class AdmissionFailure extends FormatFailure {}

/** The calls that need no account. Each names its server and sends no user token; the caller shows its failure. */
export class SignInCalls {
  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly oldCabinet: OldCabinetClient,
  ) {}

  async logIn(
    cabinet: Cabinet,
    address: string,
    { email, password }: Credentials,
    signal?: AbortSignal,
  ): Promise<Admission> {
    const params = { email, password };
    const limits = { timeout: loginLimit, signal };
    const answer =
      cabinet === 'new'
        ? await this.callNewCabinet('auth/login/email', params, address, limits)
        : await this.callOldCabinet('user/login', params, address, limits);
    return readAdmission(cabinet, address, answer);
  }

  /** Tries the old cabinet several times: it often fails, and repeating does no harm. */
  async logInAsGuest(cabinet: Cabinet, address: string): Promise<Admission> {
    if (cabinet === 'new') {
      const params = { language: requestLanguage() };
      const answer = await this.callNewCabinet('auth/login/demo', params, address);
      if (!answer.token) throw new AdmissionFailure('Некорректный ответ демо-входа: нет токена.');
      return readAdmission(cabinet, address, answer);
    }
    for (let attempt = 1; ; attempt++) {
      try {
        return readAdmission(cabinet, address, await this.callOldCabinet('user/demo_login', {}, address));
      } catch (failure) {
        if (attempt === demoAttempts) throw failure;
      }
    }
  }

  /** Loads the e-mail of the new cabinet's account that a token from a QR code opens. */
  async ownerOf(token: string, address: string): Promise<string> {
    if (!token) throw new AdmissionFailure('Missing QR token');
    const answer = await this.newCabinet.accountRequest('users/settings', {
      method: 'GET',
      server: address,
      timeout: linkLimit,
      ...bearerOptions(token),
    });
    const email = readJsonPath(['user', 'email'], answer, 'text');
    if (!email) throw new AdmissionFailure('Missing QR account');
    return email;
  }

  async register(cabinet: Cabinet, address: string, { email, password }: Credentials): Promise<void> {
    if (cabinet === 'new') {
      const accept = { terms_of_services: true, processing_of_personal_data: true };
      // Every account starts in Russian. The language of the answer depends on the header.
      await this.callNewCabinet('users', { email, password, accept, language: 'ru' }, address);
    } else {
      const params = { email, password, password_confirmation: password, rules: true };
      await this.callOldCabinet('registration/registrate', params, address);
    }
  }

  /** Requests the e-mail with a link for a new password. */
  async sendResetLink(cabinet: Cabinet, address: string, email: string): Promise<void> {
    if (cabinet === 'new') await this.callNewCabinet('auth/password', { email }, address, { timeout: linkLimit });
    else await this.callOldCabinet('user/send-code-for-restore-password', { email }, address);
  }

  async checkResetCode(code: string, address: string): Promise<void> {
    await this.callNewCabinet('auth/password', { code }, address, { method: 'PUT', timeout: linkLimit });
  }

  async setPassword(code: string, password: string, address: string): Promise<void> {
    await this.callNewCabinet('auth/password', { code, password }, address, { method: 'PUT', timeout: linkLimit });
  }

  async confirmEmail(code: string, address: string): Promise<void> {
    await this.callNewCabinet('auth/email', { code }, address, { timeout: linkLimit });
  }

  /** Uses `raw`: an empty list of errors is no refusal, and a link can arrive before the app is in the foreground. */
  private async callNewCabinet(path: string, params: JsonMap, server: string, options?: AccountOptions) {
    const call = { params, server, raw: true, secret: true, ...options };
    const answer = await this.newCabinet.accountRequest(path, call);
    if (apiErrorCode(answer)) throw classifyAnswer(answer);
    return checkAccepted(answer);
  }

  private async callOldCabinet(
    path: string,
    params: JsonMap,
    server: string,
    limits?: Pick<LegacyOptions, 'timeout' | 'signal'>,
  ) {
    const options = { ...limits, params, server, anonymous: true, quiet: true, secret: true };
    return checkAccepted(await this.oldCabinet.legacyRequest(path, options));
  }
}

/** Throws for a refusal, whatever its status. An empty list of errors is none. */
function checkAccepted(answer: JsonMap): JsonMap {
  const { success, error, exceptions, fields_exceptions: fields } = answer;
  if (success === false || error || isFilled(exceptions) || isFilled(fields)) throw classifyAnswer(answer);
  return answer;
}

/** Whether a list or map has any errors. */
function isFilled(errors: Json | undefined): boolean {
  return typeof errors === 'object' && Object.keys(errors ?? {}).length > 0;
}

function readAdmission(cabinet: Cabinet, address: string, answer: JsonMap): Admission {
  if (answer.mail === true) throw new ConfirmationPending(answer);
  const token = readJsonPath(['token'], answer, 'text');
  if (!token) throw new FormatFailure('Missing login token');
  const isAdmin = cabinet === 'new' ? answer.admin === true : readJsonPath(['admin'], answer, 'integer') === 1;
  return { cabinet, address, token, isAdmin, answer };
}
