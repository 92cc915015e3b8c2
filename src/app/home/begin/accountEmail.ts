import { reaction } from 'mobx';
import { adoptEmail } from '../../../core/auth/adoptEmail';
import { attempt } from '../../../core/settings/storing';
import type { Services } from '../../../ui/services';

/** Adopts the e-mail address that the user has given the account on another phone. */
export default function followEmail({ app, hub }: Services): void | (() => void) {
  const { access, session } = app;
  // The old cabinet reports the address only to the page of the profile.
  if (access.cabinet === 'old' || !session.isOwn) return undefined;
  return reaction(
    () => hub.userSettings.email,
    (email) => {
      if (email && !session.isAccount(email)) void attempt('New address not adopted: ', () => adoptEmail(app, email));
    },
    { fireImmediately: true },
  );
}
