import { type Account, perAccount } from './accounts';

export interface OldPerson {
  id: number;
  email: string;
  name: string;
  alias: string;
}

interface OldPeople {
  trusted: OldPerson[];
  /** People who have asked the user for access. */
  invitations: (OldPerson & { message: string; since: number })[];
}

const day = 24 * 3600;

export const oldPeopleOf: (account: Account) => OldPeople = perAccount(
  () => ({
    trusted: [
      { id: 701, email: 'ann@home.test', name: 'Ann', alias: 'Sister' },
      { id: 702, email: 'boris@home.test', name: 'Boris', alias: '' },
      { id: 703, email: 'plumber@heat.test', name: 'Pavel Orlov', alias: 'Plumber' },
    ],
    invitations: [
      {
        id: 704,
        email: 'gleb@home.test',
        name: 'Gleb',
        alias: '',
        message: 'Let me look after the house while you are away',
        since: Math.floor(Date.now() / 1000) - day,
      },
    ],
  }),
  () => ({ trusted: [], invitations: [] }),
);

/** Removes an invitation, and trusts the person if it is accepted. */
export function answerInvitation(account: Account, id: number, isAccepted: boolean): boolean {
  const { trusted, invitations } = oldPeopleOf(account);
  const at = invitations.findIndex((person) => person.id === id);
  const [person] = at < 0 ? [] : invitations.splice(at, 1);
  if (person && isAccepted) trusted.push({ id, email: person.email, name: person.name, alias: '' });
  return person !== undefined;
}
