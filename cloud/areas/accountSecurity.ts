import type { JsonMap } from '../../src/core/json/json';
import { type Account, perAccount, type Session } from '../accounts';
import { allowOnly, refuse, refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { isEmail, isGoodPassword, mailCode } from '../credentials';
import type { Stream } from '../streams';

/** How long a sign-in code is valid. */
const keyLifetime = 120_000;

/** Sample sessions on other devices, listed beside the real ones. */
const sampleSessions = perAccount(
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
    allowOnly(params, 'old', 'new');
    if (params.old !== user.password) return refuse('wrongPassword');
    if (!isGoodPassword(params.new)) return refuse('weakPassword');
    user.password = params.new;
    return {};
  });
  cloud.oldCabinet(
    'user/change_password',
    ['old_password', 'password', 'password_confirmation'],
    ({ user, params: { old_password, password, password_confirmation } }) => {
      if (typeof password !== 'string' || !password) return refuseOld('malformed');
      if (old_password !== user.password) return refuseOld('wrongLogin');
      if (password !== password_confirmation) return refuseOld('invalidFields');
      user.password = password;
      return {};
    },
  );

  cloud.newCabinet(
    'DELETE',
    'users',
    ({ user, params }) => (params.password === user.password ? removeAccount(cloud, user) : refuse('wrongPassword')),
    { version: 'v3' },
  );
  cloud.oldCabinet('DELETE v1/users/account', [], ({ user }) => removeAccount(cloud, user));
}

function removeAccount(cloud: Cloud, account: Account) {
  cloud.accounts.splice(cloud.accounts.indexOf(account), 1);
  for (const { token } of sessionsOf(cloud, account)) cloud.signOut(token);
  return {};
}

const sessionsOf = (cloud: Cloud, account: Account): Session[] =>
  [...cloud.sessions.values()].filter((session) => session.account === account);

function changeEmail(cloud: Cloud) {
  const emailChanges = new WeakMap<Account, { email: string; code: string }>();
  cloud.newCabinet('POST', 'users/email', ({ user, params }) => {
    allowOnly(params, 'email');
    const { email } = params;
    if (!isEmail(email)) return refuse('invalidEmail');
    if (cloud.accounts.some((account) => account.email === email)) return refuse('emailTaken');
    if (emailChanges.get(user)?.email === email) return refuse('emailChangeUnderway');
    emailChanges.set(user, { email, code: mailCode(cloud, email, 'address') });
    return {};
  });
  cloud.newCabinet('PUT', 'users/email', ({ user }) => {
    const change = emailChanges.get(user);
    if (!change) return refuse('noEmailChange');
    change.code = mailCode(cloud, change.email, 'address');
    return {};
  });
  cloud.newCabinet('PATCH', 'users/email', ({ user, params }) => {
    const change = emailChanges.get(user);
    if (!change) return refuse('noEmailChange');
    if (params.code !== change.code) return refuse('invalidConfirmationCode');
    user.email = change.email;
    emailChanges.delete(user);
    return {};
  });
}

function listSessions(cloud: Cloud) {
  cloud.newCabinet('GET', 'users/sessions', ({ user, session: ownSession }) => {
    const realSessions = sessionsOf(cloud, user).map((session) => ({
      id: session.id,
      current: session === ownSession,
      user_agent: { device_type: 'mobile', browser: 'QelvoControl', browser_version: '1.0', os: '' },
      actor: null,
    }));
    return { sessions: [...sampleSessions(user), ...realSessions] };
  });
  cloud.newCabinet('DELETE', 'users/sessions', ({ user, session: ownSession }) => {
    sampleSessions(user).length = 0;
    for (const session of sessionsOf(cloud, user)) if (session !== ownSession) cloud.signOut(session.token);
    return {};
  });
  cloud.newCabinet('DELETE', 'users/sessions/:id', ({ user, id }) => {
    const samples = sampleSessions(user);
    const at = samples.findIndex((session) => session.id === id);
    if (at >= 0) samples.splice(at, 1);
    const session = sessionsOf(cloud, user).find((one) => one.id === id);
    if (at < 0 && !session) return refuse('objectNotFound');
    if (session) cloud.signOut(session.token);
    return {};
  });
}

/** Sign-in by QR code: a signed-out device shows a key, which a signed-in one sends back. */
function signInByCode(cloud: Cloud) {
  const pendingKeys = new Map<string, { since: number; stream?: Stream }>();
  const isCurrent = (key: string) => Date.now() - (pendingKeys.get(key)?.since ?? 0) < keyLifetime;
  cloud.newCabinet(
    'GET',
    'auth/login/qr',
    () => {
      const key = crypto.randomUUID();
      pendingKeys.set(key, { since: Date.now() });
      return { key };
    },
    { open: true },
  );
  cloud.stream(
    'sse/auth/login/qr',
    (stream) => {
      const key = String(stream.exchange.params.key);
      if (!isCurrent(key)) throw refuse('invalidKey');
      pendingKeys.get(key)!.stream = stream;
    },
    { open: true },
  );
  cloud.newCabinet('POST', 'auth/login/qr', ({ user, params }) => {
    const key = String(params.key);
    if (!isCurrent(key)) return refuse('invalidKey');
    pendingKeys.get(key)!.stream?.send('create', { token: cloud.signIn(user.email, 'new') });
    pendingKeys.delete(key);
    return {};
  });
}
