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

const noAccess = 5000010034;

const names = ['Anna', 'Boris', 'Vera', 'Gleb', 'Daria', 'Egor', 'Zoya', 'Ivan', 'Kira'];
const surnames = ['Orlenko', 'Belykh', 'Sokol', 'Lis', 'Moroz'];

/** Sample users, more than fit on one page of the console. */
const neighbours: Person[] = surnames.flatMap((surname, row) =>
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
  const confirmed = new Set<number>();
  const people = (): Person[] => [
    ...cloud.accounts.filter(({ cabinets }) => cabinets.includes('new')).map(personOf),
    ...neighbours,
  ];
  const person = (id: number) => people().find((one) => one.id === id);

  cloud.admin(
    'POST',
    'auth/login',
    ({ params }) => {
      const account = cloud.account(String(params.email), 'admin');
      if (!account || account.password !== params.password) return refuse(3004, 401);
      return { token: cloud.signIn(account.email, 'admin') };
    },
    { open: true },
  );
  cloud.admin('GET', 'admins/settings', () => ({ permissions: { users: { get: true, use: true } } }));

  cloud.admin('GET', 'users/list', ({ params }) => {
    const text = String(params.text ?? '').toLowerCase();
    const found = people().filter(({ email, name, systems }) =>
      [email, name, ...systems].join(' ').toLowerCase().includes(text),
    );
    const { shown, pagination } = pageOf(found, params);
    return {
      users: shown.map((one) => ({
        id: one.id,
        email: one.email,
        name: one.name,
        systems_count: one.systems.length,
        created_at: 1_700_000_000 + (one.id % 700) * 86_400,
        last_activity: '2026-03-01 10:20:00',
        email_confirm: one.isConfirmed || confirmed.has(one.id),
        is_premium: one.id % 3 === 0,
        description: one.id % 5 === 0 ? 'Calls in the evening only' : '',
        ze2_migration: [null, 'done', 'started'][one.id % 3],
      })),
      pagination,
    };
  });
  cloud.admin('PATCH', 'users/:id/confirm', ({ id, params }) => {
    if (params.confirm !== true) return refuse(1001);
    confirmed.add(id);
    return {};
  });
  cloud.admin('GET', 'users/:id/login', ({ id }) => {
    const found = person(id);
    if (!found) return refuse(3005);
    if (!cloud.account(found.email, 'new')) cloud.addAccount(found.email, crypto.randomUUID());
    return { token: cloud.signIn(found.email, 'new') };
  });

  const isAdmin = (user: Account) => user.cabinets.includes('admin');
  const usersOfOld = () => cloud.accounts.filter(({ cabinets }) => cabinets.includes('old'));
  cloud.oldCabinet('qelvo4_users/list', ['search_text', 'list_raraz', 'list_amount'], ({ user, params }) => {
    if (!isAdmin(user)) return refuseOld(noAccess);
    const text = String(params.search_text ?? '').toLowerCase();
    const others = usersOfOld().filter(({ email }) => !neighbours.some((one) => one.email === email));
    // One user signed up by phone, and has no e-mail
    const users = [...others, ...neighbours].map(({ id, email }) => ({
      id_user: id,
      email: id === neighbours.at(-1)!.id ? undefined : email,
    }));
    const found = users.filter(({ email = '' }) => email.toLowerCase().includes(text));
    const from = Number(params.list_raraz ?? 0);
    return { list: found.slice(from, from + Number(params.list_amount ?? found.length)) };
  });
  cloud.oldCabinet('qelvo4_users/get_token', ['id_user'], ({ user, params }) => {
    if (!isAdmin(user)) return refuseOld(noAccess);
    const neighbour = neighbours.find(({ id }) => id === params.id_user);
    if (neighbour && !cloud.account(neighbour.email, 'old'))
      cloud.addAccount(neighbour.email, crypto.randomUUID(), ['old']);
    const email = neighbour?.email ?? usersOfOld().find(({ id }) => id === params.id_user)?.email;
    return email ? { user_token: cloud.signIn(email, 'old') } : refuseOld(noAccess);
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
