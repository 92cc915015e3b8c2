import type { JsonMap } from '../../src/core/json/json';
import { type Account, perAccount, type Session } from '../accounts';
import { refuse, refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { isEmail, isGoodPassword, mailCode } from '../credentials';
import type { Stream } from '../streams';

/** How long a sign-in code is valid. */
const keyLifetime = 120_000;

const wrongOldPassword = 5000010003;

/** Sample sessions on other devices, listed beside the real ones. */
const otherSessions = perAccount(
  (): JsonMap[] => [
    {
      id: 900_001,
      user_agent: { device_type: 'desktop', browser: 'Firefox', browser_version: '143.0', os: 'Windows 11' },
      actor: null,
    },
    {
      id: 900_002,
      user_agent: { device_type: 'MOBILE', browser: 'Chrome', browser_version: '141.0', os: 'Android 16' },
      actor: { actor_type: 'technician', second_name: 'Orlov', first_name: 'Pavel', phone: '+7 900 000-00-01' },
    },
  ],
  () => [],
);

/** E-mail, password, sessions and deletion of an account, in both cabinets. */
export function accountSecurity(cloud: Cloud) {
  changeEmail(cloud);
  listSessions(cloud);
  signInByCode(cloud);

  cloud.newCabinet('POST', 'users/password', ({ user, params }) => {
    if (params.old !== user.password) return refuse(3001);
    if (!isGoodPassword(params.new)) return refuse(2003);
    user.password = params.new;
    return {};
  });
  cloud.oldCabinet('user/change_password', ({ user, params }) => {
    if (params.old_password !== user.password || params.password !== params.password_confirmation)
      return refuseOld(wrongOldPassword);
    user.password = String(params.password);
    return {};
  });

  cloud.newCabinet(
    'DELETE',
    'users',
    ({ user, params }) => (params.password === user.password ? remove(cloud, user) : refuse(3001)),
    { version: 'v3' },
  );
  cloud.oldCabinet('DELETE v1/users/account', ({ user }) => remove(cloud, user));
}

function remove(cloud: Cloud, account: Account) {
  cloud.accounts.splice(cloud.accounts.indexOf(account), 1);
  for (const { token } of sessionsOf(cloud, account)) cloud.signOut(token);
  return {};
}

const sessionsOf = (cloud: Cloud, account: Account): Session[] =>
  [...cloud.sessions.values()].filter((session) => session.account === account);

function changeEmail(cloud: Cloud) {
  const begun = new WeakMap<Account, { email: string; code: string }>();
  cloud.newCabinet('POST', 'users/email', ({ user, params }) => {
    const { email } = params;
    if (!isEmail(email)) return refuse(2001);
    if (cloud.accounts.some((account) => account.email === email)) return refuse(2009);
    if (begun.get(user)?.email === email) return refuse(2008);
    begun.set(user, { email, code: mailCode(cloud, email, 'address') });
    return {};
  });
  cloud.newCabinet('PUT', 'users/email', ({ user }) => {
    const change = begun.get(user);
    if (!change) return refuse(2006);
    change.code = mailCode(cloud, change.email, 'address');
    return {};
  });
  cloud.newCabinet('PATCH', 'users/email', ({ user, params }) => {
    const change = begun.get(user);
    if (!change) return refuse(2006);
    if (params.code !== change.code) return refuse(3002);
    user.email = change.email;
    begun.delete(user);
    return {};
  });
}

function listSessions(cloud: Cloud) {
  cloud.newCabinet('GET', 'users/sessions', ({ user, session: own }) => {
    const here = sessionsOf(cloud, user).map((session) => ({
      id: session.id,
      current: session === own,
      user_agent: { device_type: 'mobile', browser: 'QelvoControl', browser_version: '1.0', os: '' },
      actor: null,
    }));
    return { sessions: [...otherSessions(user), ...here] };
  });
  cloud.newCabinet('DELETE', 'users/sessions', ({ user, session: own }) => {
    otherSessions(user).length = 0;
    for (const session of sessionsOf(cloud, user)) if (session !== own) cloud.signOut(session.token);
    return {};
  });
  cloud.newCabinet('DELETE', 'users/sessions/:id', ({ user, id }) => {
    const others = otherSessions(user);
    const at = others.findIndex((session) => session.id === id);
    if (at >= 0) others.splice(at, 1);
    const session = sessionsOf(cloud, user).find((one) => one.id === id);
    if (at < 0 && !session) return refuse(5011);
    if (session) cloud.signOut(session.token);
    return {};
  });
}

/** Sign-in by QR code: a signed-out device shows a key, which a signed-in one sends back. */
function signInByCode(cloud: Cloud) {
  const waiting = new Map<string, { since: number; stream?: Stream }>();
  const isGood = (key: string) => Date.now() - (waiting.get(key)?.since ?? 0) < keyLifetime;
  cloud.newCabinet(
    'GET',
    'auth/login/qr',
    () => {
      const key = crypto.randomUUID();
      waiting.set(key, { since: Date.now() });
      return { key };
    },
    { open: true },
  );
  cloud.stream(
    'sse/auth/login/qr',
    (stream) => {
      const key = String(stream.exchange.params.key);
      if (!isGood(key)) throw refuse(3007);
      waiting.get(key)!.stream = stream;
    },
    { open: true },
  );
  cloud.newCabinet('POST', 'auth/login/qr', ({ user, params }) => {
    const key = String(params.key);
    if (!isGood(key)) return refuse(3007);
    waiting.get(key)!.stream?.send('create', { token: cloud.signIn(user.email, 'new') });
    waiting.delete(key);
    return {};
  });
}
