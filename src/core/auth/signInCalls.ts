import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import { FormatFailure, isFailedAnswer } from '../api/errors';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

const limit = 10_000;

export interface Credentials {
  email: string;
  password: string;
}

/** A cabinet that has accepted someone. */
export interface Admission {
  cabinet: 'old' | 'new';
  address: string;
  token: string;
  isAdmin: boolean;
  answer: JsonMap;
}

/** The calls that need no account. Each names its server and carries no token. */
export class SignInCalls {
  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly oldCabinet: OldCabinetClient,
  ) {}

  async logIn(cabinet: 'old' | 'new', address: string, { email, password }: Credentials): Promise<Admission> {
    const call = { params: { email, password }, server: address, anonymous: true, quiet: true, secret: true };
    const answer =
      cabinet === 'new'
        ? await this.newCabinet.accountRequest('auth/login/email', { ...call, timeout: limit })
        : await this.oldCabinet.legacyRequest('user/login', { ...call, timeout: limit });
    return admission(cabinet, address, answer);
  }
}

function admission(cabinet: 'old' | 'new', address: string, answer: JsonMap): Admission {
  const token = readJsonPath(['token'], answer, 'text');
  if (!token || isFailedAnswer(answer)) throw new FormatFailure('Missing login token');
  const isAdmin = cabinet === 'new' ? answer.admin === true : readJsonPath(['admin'], answer, 'integer') === 1;
  return { cabinet, address, token, isAdmin, answer };
}
