import { isJsonMap } from '../../src/core/json/json';
import type { Account, Cabinet } from '../accounts';
import { refuse, refuseOld, Refusal } from '../answers';
import type { Cloud, OpenExchange } from '../cloud';
import { isEmail, isGoodPassword, mailCode } from '../credentials';
import type { Stream } from '../streams';
import { attentionOf } from './live';

const open = { open: true } as const;
const guest = 'guest@home.test';

const mailIsOut = () => new Refusal({ success: false, mail: true }, 200);

/** Sign-in, demo sign-in, registration and password reset. */
export function auth(cloud: Cloud) {
  const guestIn = (cabinet: Cabinet) => {
    if (!cloud.account(guest, cabinet)) cloud.addAccount(guest, crypto.randomUUID(), ['new', 'old']);
    return cloud.signIn(guest, cabinet);
  };
  const accountOf = (about: 'confirmation' | 'password', code: unknown) => {
    const mail = cloud.mails.findLast((sent) => sent.about === about && sent.code === code);
    const account = mail && cloud.account(mail.to, mail.cabinet ?? 'new');
    if (!account) throw refuse(3002);
    return { account, use: () => cloud.mails.splice(cloud.mails.indexOf(mail), 1) };
  };

  cloud.newCabinet(
    'POST',
    'auth/login/email',
    (exchange) => {
      const { email, password } = exchange.params;
      const account = cloud.account(String(email), 'new');
      const old = cloud.account(String(email), 'old');
      if (!account && old?.password === password) return refuse(3013);
      if (account?.password !== password || !account) return refuse(3004);
      if (!account.isConfirmed) return mailIsOut();
      return { token: cloud.signIn(account.email, 'new'), admin: false, ze2_migrated: false, exceptions: [] };
    },
    open,
  );
  cloud.newCabinet(
    'POST',
    'auth/login/demo',
    (exchange) =>
      ['ru', 'en'].includes(String(exchange.params.language))
        ? { token: guestIn('new'), admin: false, exceptions: [] }
        : refuse(1001),
    open,
  );
  cloud.newCabinet(
    'POST',
    'users',
    ({ params: { email, password, accept } }) => {
      if (!isEmail(email)) return refuse(2001);
      if (!isGoodPassword(password)) return refuse(2003);
      if (!isJsonMap(accept) || !accept.terms_of_services || !accept.processing_of_personal_data) return refuse(2004);
      if (cloud.account(email, 'new')) return refuse(2009);
      if (cloud.account(email, 'old')) return refuse(3014);
      cloud.register(email, password, 'new');
      return {};
    },
    open,
  );
  cloud.newCabinet(
    'POST',
    'auth/email',
    ({ params }) => {
      const { account, use } = accountOf('confirmation', params.code);
      account.isConfirmed = true;
      use();
      return {};
    },
    open,
  );
  cloud.newCabinet(
    'POST',
    'auth/password',
    ({ params }) => {
      if (!cloud.account(String(params.email), 'new')) return refuse(3005);
      mailCode(cloud, String(params.email), 'password');
      return { exceptions: [] };
    },
    open,
  );
  cloud.newCabinet(
    'PUT',
    'auth/password',
    ({ params: { code, password } }) => {
      const { account, use } = accountOf('password', code);
      if (password === undefined) return {};
      if (!isGoodPassword(password)) return refuse(2003);
      account.password = password;
      use();
      return {};
    },
    open,
  );

  cloud.oldCabinet(
    'user/login',
    (exchange) => {
      const account = cloud.account(String(exchange.params.email), 'old');
      if (account?.password !== exchange.params.password || !account) return refuseOld(5000010002);
      const offer = offerTo(account, exchange);
      if (offer instanceof Refusal) return offer;
      if (!account.isConfirmed) return refuseOld(5000010011);
      const isAdmin = account.cabinets.includes('admin');
      return {
        token: cloud.signIn(account.email, 'old'),
        admin: Number(isAdmin),
        rurid: false,
        ...offer,
      };
    },
    open,
  );
  cloud.oldCabinet('user/check-user', [], (exchange) => offerTo(exchange.user, exchange));
  cloud.oldCabinet('user/demo_login', () => ({ token: guestIn('old'), admin: 0 }), open);
  cloud.oldCabinet(
    'registration/registrate',
    ({ params: { email, password, password_confirmation, rules } }) => {
      if (!isEmail(email) || !isGoodPassword(password) || password !== password_confirmation || rules !== true)
        return refuseOld(5000010003);
      if (cloud.account(email, 'old')) return refuseOld(5000010004);
      cloud.register(email, password, 'old');
      return { mail: true };
    },
    open,
  );
  cloud.oldCabinet(
    'user/send-code-for-restore-password',
    ({ params }) => {
      if (!cloud.account(String(params.email), 'old')) return refuseOld(5000010002);
      mailCode(cloud, String(params.email), 'password', 'old');
      return {};
    },
    open,
  );

  cloud.file('guide', () => {
    const page = '<!doctype html><meta name="viewport" content="width=device-width"><title>Guide</title><h1>Guide</h1>';
    return new Response(page, { headers: { 'content-type': 'text/html' } });
  });

  // The app calls this after the sign-out, without a token
  cloud.oldCabinet(
    'user/delete_push_settings',
    ({ params: { player_id: id } }) => {
      if (typeof id !== 'string' || !id) return refuseOld(5000010003);
      cloud.pushes.forget(id);
      return {};
    },
    open,
  );
  cloud.stream('sse/users/sessions', countAttention, { version: 'v3' });
}

/** Whether the old cabinet offers the new one to an account; refuses if the account has moved there. */
function offerTo({ isOfferedMove = false, movedTo }: Account, { request }: OpenExchange) {
  if (movedTo) return refuseOld(5000010118, { va3_url: movedTo });
  const address = new URL(request.url).origin.replace('//api.', '//my.');
  return { va3_allowed: isOfferedMove, ...(isOfferedMove && { va3_url: address }) };
}

function countAttention(stream: Stream) {
  const { home } = stream.user;
  let attention = attentionOf(home);
  stream.send('create', { attention });
  return home.watch(() => {
    const now = attentionOf(home);
    if (now !== attention) stream.send('update', { attention: now });
    attention = now;
  });
}
