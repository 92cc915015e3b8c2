import { refuse } from '../answers';
import type { Cloud } from '../cloud';

export function auth(cloud: Cloud) {
  cloud.newCabinet(
    'POST',
    'auth/login/email',
    ({ params }) => {
      const account = cloud.account(String(params.email), 'new');
      if (!account || account.password !== params.password) return refuse(3004);
      return { token: cloud.signIn(account.email, 'new'), admin: false, ze2_migrated: false };
    },
    { open: true },
  );

  cloud.stream('sse/users/sessions', (stream) => stream.send('create', { attention: 0 }), { version: 'v3' });
}
