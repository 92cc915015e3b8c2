import type { Home } from './home';
import type { OldHome } from './oldHome';

export type Cabinet = 'old' | 'new' | 'admin';

export interface Account {
  readonly id: number;
  email: string;
  password: string;
  /** Where this e-mail and password sign in. */
  cabinets: readonly Cabinet[];
  readonly home: Home;
  /** What the account has in the old cabinet. */
  readonly oldHome: OldHome;
  isConfirmed: boolean;
  /** Has registered here, and begins with nothing. */
  isNewcomer?: boolean;
  /** Whoever signs in to the old cabinet is offered the new one. */
  isOfferedMove?: boolean;
  /** The new cabinet's address, once the old one's account has moved there. */
  movedTo?: string;
}

/** One sign-in: a token, for one cabinet. */
export interface Session {
  readonly id: number;
  readonly token: string;
  readonly account: Account;
  readonly cabinet: Cabinet;
}

/**
 * What an area keeps for each account, made when it is first asked for.
 * @param makeFirst what a newcomer begins with, if that is something else
 */
export function perAccount<T>(make: (account: Account) => T, makeFirst = make): (account: Account) => T {
  const kept = new WeakMap<Account, T>();
  return (account) => {
    if (!kept.has(account)) kept.set(account, (account.isNewcomer ? makeFirst : make)(account));
    return kept.get(account)!;
  };
}
