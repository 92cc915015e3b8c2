import { isJsonMap } from '../../src/core/json/json';
import type { Account, Cabinet } from '../accounts';
import { allowOnly, refuse, refuseOld, Refusal } from '../answers';
import type { Cloud, OpenExchange } from '../cloud';
import { isEmail, isGoodPassword, mailCode } from '../credentials';
import type { Stream } from '../streams';
import { attentionOf } from './live';

const withoutToken = { open: true } as const;
const guestEmail = 'guest@home.test';

const confirmationMailed = () => new Refusal({ success: false, mail: true }, 200);

/** Sign-in, demo sign-in, registration and password reset. */
export function auth(cloud: Cloud) {
  const signInGuest = (cabinet: Cabinet) => {
    if (!cloud.account(guestEmail, cabinet)) cloud.addAccount(guestEmail, crypto.randomUUID(), ['new', 'old']);
    return cloud.signIn(guestEmail, cabinet);
  };
  const accountByCode = (about: 'confirmation' | 'password', code: unknown) => {
    const mail = cloud.mails.findLast((sent) => sent.about === about && sent.code === code);
    const account = mail && cloud.account(mail.to, mail.cabinet ?? 'new');
    if (!account) throw refuse('invalidConfirmationCode');
    return { account, deleteMail: () => cloud.mails.splice(cloud.mails.indexOf(mail), 1) };
  };

  cloud.newCabinet(
    'POST',
    'auth/login/email',
    (exchange) => {
      allowOnly(exchange.params, 'email', 'password');
      const { email, password } = exchange.params;
      const account = cloud.account(String(email), 'new');
      const oldAccount = cloud.account(String(email), 'old');
      if (!account && oldAccount?.password === password) return refuse('accountNotMoved');
      if (account?.password !== password || !account) return refuse('wrongLogin');
      if (!account.isConfirmed) return confirmationMailed();
      return { token: cloud.signIn(account.email, 'new'), admin: false, ze2_migrated: false, exceptions: [] };
    },
    withoutToken,
  );
  cloud.newCabinet(
    'POST',
    'auth/login/demo',
    (exchange) =>
      ['ru', 'en'].includes(String(exchange.params.language))
        ? { token: signInGuest('new'), admin: false, exceptions: [] }
        : refuse('invalidParameters'),
    withoutToken,
  );
  cloud.newCabinet(
    'POST',
    'users',
    ({ params }) => {
      allowOnly(params, 'email', 'password', 'accept', 'language');
      const { email, password, accept, language } = params;
      if (!isEmail(email)) return refuse('invalidEmail');
      if (!isGoodPassword(password)) return refuse('weakPassword');
      if (!isJsonMap(accept) || !accept.terms_of_services || !accept.processing_of_personal_data)
        return refuse('termsNotAccepted');
      if (language !== 'ru') return refuse('invalidParameters');
      if (cloud.account(email, 'new')) return refuse('emailTaken');
      if (cloud.account(email, 'old')) return refuse('emailInOldCabinet');
      cloud.register(email, password, 'new');
      return {};
    },
    withoutToken,
  );
  cloud.newCabinet(
    'POST',
    'auth/email',
    ({ params }) => {
      allowOnly(params, 'code');
      const { account, deleteMail } = accountByCode('confirmation', params.code);
      account.isConfirmed = true;
      deleteMail();
      return {};
    },
    withoutToken,
  );
  cloud.newCabinet(
    'POST',
    'auth/password',
    ({ params }) => {
      allowOnly(params, 'email');
      if (!cloud.account(String(params.email), 'new')) return refuse('userNotFound');
      mailCode(cloud, String(params.email), 'password');
      return { exceptions: [] };
    },
    withoutToken,
  );
  cloud.newCabinet(
    'PUT',
    'auth/password',
    ({ params }) => {
      allowOnly(params, 'code', 'password');
      const { code, password } = params;
      const { account, deleteMail } = accountByCode('password', code);
      if (password === undefined) return {};
      if (!isGoodPassword(password)) return refuse('weakPassword');
      account.password = password;
      deleteMail();
      return {};
    },
    withoutToken,
  );

  cloud.oldCabinet(
    'user/login',
    ['email', 'password'],
    (exchange) => {
      const account = cloud.account(String(exchange.params.email), 'old');
      if (account?.password !== exchange.params.password || !account) return refuseOld('wrongLogin');
      const offer = moveOffer(account, exchange);
      if (offer instanceof Refusal) return offer;
      if (!account.isConfirmed) return refuseOld('accountUnconfirmed');
      const isAdmin = account.cabinets.includes('admin');
      return {
        token: cloud.signIn(account.email, 'old'),
        admin: Number(isAdmin),
        rurid: false,
        ...offer,
      };
    },
    withoutToken,
  );
  cloud.oldCabinet('user/check-user', [], (exchange) => moveOffer(exchange.user, exchange));
  cloud.oldCabinet('user/demo_login', [], () => ({ token: signInGuest('old'), admin: 0 }), withoutToken);
  cloud.oldCabinet(
    'registration/registrate',
    ['email', 'password', 'password_confirmation', 'rules'],
    ({ params: { email, password, password_confirmation, rules } }) => {
      if (!isEmail(email) || !isGoodPassword(password) || password !== password_confirmation || rules !== true)
        return refuseOld('invalidFields');
      if (cloud.account(email, 'old')) return refuseOld('emailTaken');
      cloud.register(email, password, 'old');
      return { mail: true };
    },
    withoutToken,
  );
  cloud.oldCabinet(
    'user/send-code-for-restore-password',
    ['email'],
    ({ params }) => {
      if (!cloud.account(String(params.email), 'old')) return refuseOld('wrongLogin');
      mailCode(cloud, String(params.email), 'password', 'old');
      return {};
    },
    withoutToken,
  );

  cloud.file('guide', () => {
    const page = '<!doctype html><meta name="viewport" content="width=device-width"><title>Guide</title><h1>Guide</h1>';
    return new Response(page, { headers: { 'content-type': 'text/html' } });
  });

  // Needs no token, since the app calls this after the sign-out.
  cloud.oldCabinet(
    'user/delete_push_settings',
    ['player_id'],
    ({ params: { player_id: id } }) => {
      if (typeof id !== 'string' || !id) return refuseOld('invalidFields');
      cloud.pushes.unregister(id);
      return {};
    },
    withoutToken,
  );
  cloud.stream('sse/users/sessions', streamAttention, { version: 'v3' });
}

/** Whether the old cabinet offers the new one to an account; refuses if the account has moved there. */
function moveOffer({ isOfferedMove = false, movedTo }: Account, { request }: OpenExchange) {
  if (movedTo) return refuseOld('accountMoved', { va3_url: movedTo });
  const address = new URL(request.url).origin.replace('//api.', '//my.');
  return { va3_allowed: isOfferedMove, ...(isOfferedMove && { va3_url: address }) };
}

function streamAttention(stream: Stream) {
  const { home } = stream.user;
  let attention = attentionOf(home);
  stream.send('create', { attention });
  return home.watch(() => {
    const newAttention = attentionOf(home);
    if (newAttention !== attention) stream.send('update', { attention: newAttention });
    attention = newAttention;
  });
}
