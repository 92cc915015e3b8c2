import type { Home } from './home';

export interface Account {
  readonly id: number;
  email: string;
  password: string;
  readonly cabinets: readonly ('old' | 'new' | 'admin')[];
  readonly home: Home;
}

/** One sign-in: a token, for one cabinet. */
export interface Session {
  readonly id: number;
  readonly token: string;
  readonly account: Account;
  readonly cabinet: 'old' | 'new' | 'admin';
  readonly since: Date;
}

/** What an area keeps for each account, made when it is first asked for. */
export function perAccount<T>(make: (account: Account) => T): (account: Account) => T {
  const kept = new WeakMap<Account, T>();
  return (account) => {
    if (!kept.has(account)) kept.set(account, make(account));
    return kept.get(account)!;
  };
}
