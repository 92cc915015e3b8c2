import { getOrCreate } from './getOrCreate';
import type { Home } from './home';
import type { OldHome } from './oldHome';

export type Cabinet = 'old' | 'new' | 'admin';

export interface Account {
  readonly id: number;
  email: string;
  password: string;
  /** The cabinets in which this e-mail and password are valid. */
  cabinets: readonly Cabinet[];
  readonly home: Home;
  readonly oldHome: OldHome;
  isConfirmed: boolean;
  /** Whether the account was registered here, and so begins empty. */
  isNewcomer?: boolean;
  /** Whether the old cabinet offers this account the new one. */
  isOfferedMove?: boolean;
  /** The address of the new cabinet, once the account has moved there. */
  movedTo?: string;
}

/** A sign-in to one cabinet, with its token. */
export interface Session {
  readonly id: number;
  readonly token: string;
  readonly account: Account;
  readonly cabinet: Cabinet;
}

/**
 * Data that an area keeps for each account, created on first access.
 * @param createForNewcomer creates the data of accounts that were registered here; by default `create`
 */
export function perAccount<T>(create: (account: Account) => T, createForNewcomer = create): (account: Account) => T {
  const dataByAccount = new WeakMap<Account, T>();
  return (account) =>
    getOrCreate(dataByAccount, account, () => (account.isNewcomer ? createForNewcomer : create)(account));
}
