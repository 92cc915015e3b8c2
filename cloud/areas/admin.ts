import type { Account } from '../accounts';
import { pageOf, refuse, refuseOld } from '../answers';
import type { Cloud } from '../cloud';

interface Person {
  id: number;
  email: string;
  name: string;
  systems: string[];
  isConfirmed: boolean;
}

const names = ['Anna', 'Boris', 'Vera', 'Gleb', 'Daria', 'Egor', 'Zoya', 'Ivan', 'Kira'];
const surnames = ['Orlenko', 'Belykh', 'Sokol', 'Lis', 'Moroz'];

/** Sample users, more than fit on one page of the console. */
const samplePeople: Person[] = surnames.flatMap((surname, row) =>
  names.map((name, column) => {
    const number = row * names.length + column;
    return {
      id: 2000 + number,
      email: `${name}.${surname}@home.test`.toLowerCase(),
      name: `${name} ${surname}`,
      systems: [`QC40-1${String(number).padStart(5, '0')}`],
      isConfirmed: number % 4 !== 1,
    };
  }),
);

/** The admin service, and the old cabinet's sign-in as a user. */
export function admin(cloud: Cloud) {
  const confirmedIds = new Set<number>();
  const people = (): Person[] => [
    ...cloud.accounts.filter(({ cabinets }) => cabinets.includes('new')).map(personOf),
    ...samplePeople,
  ];
  const personById = (id: number) => people().find((one) => one.id === id);

  cloud.admin(
    'POST',
    'auth/login',
    ({ params }) => {
      const account = cloud.account(String(params.email), 'admin');
      if (!account || account.password !== params.password) return refuse('wrongLogin', 401);
      return { token: cloud.signIn(account.email, 'admin') };
    },
    { open: true },
  );
  cloud.admin('GET', 'admins/settings', () => ({ permissions: { users: { get: true, use: true } } }));

  cloud.admin('GET', 'users/list', ({ params }) => {
    const text = String(params.text ?? '').toLowerCase();
    const matches = people().filter(({ email, name, systems }) =>
      [email, name, ...systems].join(' ').toLowerCase().includes(text),
    );
    const { pageItems, pagination } = pageOf(matches, params);
    return {
      users: pageItems.map((person) => ({
        id: person.id,
        email: person.email,
        name: person.name,
        systems_count: person.systems.length,
        created_at: 1_700_000_000 + (person.id % 700) * 86_400,
        last_activity: '2026-03-01 10:20:00',
        email_confirm: person.isConfirmed || confirmedIds.has(person.id),
        is_premium: person.id % 3 === 0,
        description: person.id % 5 === 0 ? 'Calls in the evening only' : '',
        ze2_migration: [null, 'done', 'started'][person.id % 3],
      })),
      pagination,
    };
  });
  cloud.admin('PATCH', 'users/:id/confirm', ({ id, params }) => {
    if (params.confirm !== true) return refuse('invalidParameters');
    confirmedIds.add(id);
    return {};
  });
  cloud.admin('GET', 'users/:id/login', ({ id }) => {
    const user = personById(id);
    if (!user) return refuse('userNotFound');
    if (!cloud.account(user.email, 'new')) cloud.addAccount(user.email, crypto.randomUUID());
    return { token: cloud.signIn(user.email, 'new') };
  });

  const isAdmin = (user: Account) => user.cabinets.includes('admin');
  const oldCabinetUsers = () => cloud.accounts.filter(({ cabinets }) => cabinets.includes('old'));
  cloud.oldCabinet('qelvo4_users/list', ['search_text', 'list_raraz', 'list_amount'], ({ user, params }) => {
    if (!isAdmin(user)) return refuseOld('viewOnly');
    const text = String(params.search_text ?? '').toLowerCase();
    const realUsers = oldCabinetUsers().filter(({ email }) => !samplePeople.some((one) => one.email === email));
    // One user signed up by phone, and has no e-mail
    const users = [...realUsers, ...samplePeople].map(({ id, email }) => ({
      id_user: id,
      email: id === samplePeople.at(-1)!.id ? undefined : email,
    }));
    const matches = users.filter(({ email = '' }) => email.toLowerCase().includes(text));
    const from = Number(params.list_raraz ?? 0);
    return { list: matches.slice(from, from + Number(params.list_amount ?? matches.length)) };
  });
  cloud.oldCabinet('qelvo4_users/get_token', ['id_user'], ({ user, params }) => {
    if (!isAdmin(user)) return refuseOld('viewOnly');
    const samplePerson = samplePeople.find(({ id }) => id === params.id_user);
    if (samplePerson && !cloud.account(samplePerson.email, 'old'))
      cloud.addAccount(samplePerson.email, crypto.randomUUID(), ['old']);
    const email = samplePerson?.email ?? oldCabinetUsers().find(({ id }) => id === params.id_user)?.email;
    return email ? { user_token: cloud.signIn(email, 'old') } : refuseOld('viewOnly');
  });
}

const personOf = ({ id, email, home }: Account): Person => ({
  id,
  email,
  name: email.split('@')[0]!,
  systems: [...home.objects.values()].flatMap(({ serial_number: serial }) =>
    typeof serial === 'string' ? [serial] : [],
  ),
  isConfirmed: true,
});
