import { compareStructural } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { showFailure } from '../../../controls/showFailure';
import type { HolderProps } from '../../../controls/showRecord';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import type { App } from '../../../core/app';
import type { ObjectHolder } from '../../../core/objects/objectHolder';
import {
  freeSlot,
  type PhoneUser,
  phoneUsersOf,
  reportedPhoneUser,
  savePhoneUser,
} from '../../../core/objects/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { BackButton } from '../../../ui/navigation/BackButton';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './phones.module.css';
import { problemText, typedPhone } from './phoneText';
import { PhoneUserForm } from './PhoneUserForm';

const emptyUser: PhoneUser = {
  name: '',
  phone: '',
  hasCalls: false,
  hasReports: false,
  hasSecurityTexts: false,
  hasTexts: false,
};

/** After this long, the cloud reports what another phone has sent at the same moment. */
const reportDelay = 15_000;

const digitsOf = (phone = '') => phone.replace(/\D/g, '');

/** Adds a phone user, whom the controller calls and texts. Closes once the cloud has accepted the entry. */
export default observer(function NewPhoneUserPage({ holder, close }: HolderProps & { close: () => void }) {
  const app = useApp();
  const { notices, foreground } = app;
  const [user, setUser] = useState(emptyUser);
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure));
  const change = (changes: Partial<PhoneUser>) => setUser({ ...user, ...changes });
  const newUser = { ...user, name: user.name.trim(), phone: typedPhone(user.phone) };
  /** The slots that were taken when the page was opened. */
  const [takenSlots] = useState(() => phoneUsersOf(holder).map(({ slot }) => slot));
  const [triedNumbers] = useState(() => new Set<string>());

  const add = async () => {
    const problem = problemText(newUser);
    if (problem) return notices.show({ title: problem, tone: 'error' });
    triedNumbers.add(digitsOf(newUser.phone));
    // The phone user is added even if the app goes to the background now.
    const endWork = foreground.keepActive();
    await run(async () => {
      // Another phone may have just taken the free slot.
      await holder.reload();
      // An earlier attempt may have succeeded although its response was lost: its slot is used again.
      const earlierEntry = phoneUsersOf(holder).find(
        ({ slot, phone }) => !takenSlots.includes(slot) && triedNumbers.has(digitsOf(phone)),
      );
      const slot = earlierEntry?.slot ?? freeSlot(holder);
      if (slot === undefined) return notices.show({ title: translate('phones.full'), tone: 'error' });
      if (!(await savePhoneUser(holder, slot, newUser))) return;
      close();
      void notifyIfReplaced(holder, slot, newUser, app);
    });
    endWork();
  };
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('New user')}
          leading={<BackButton label={translate('Cancel')} id="phones.cancel" />}
          action={
            <Button kind="text" label={translate('Add')} isBusy={isBusy} onPress={() => void add()} id="phones.add" />
          }
        />
      }
    >
      <UnsavedGuard draft={{ isUnsaved: !isBusy && !compareStructural(newUser, emptyUser) }} save={add} />
      <div className={styles.page}>
        <PhoneUserForm
          user={user}
          name={{ value: user.name, onChange: (name) => change({ name }) }}
          phone={{ value: user.phone, onChange: (phone) => change({ phone }) }}
          onSwitch={change}
        />
      </div>
    </PageFrame>
  );
});

/** Notifies the user if another phone has taken the slot at the same time: the controller keeps only one entry. */
async function notifyIfReplaced(holder: ObjectHolder, slot: number, newUser: PhoneUser, { notices, foreground }: App) {
  await new Promise((resolve) => setTimeout(resolve, reportDelay));
  // The phone user may have been edited or removed on this phone since.
  const localUser = phoneUsersOf(holder).find((user) => user.slot === slot);
  await foreground.whenActive();
  const reportedUser = await holder.reload().then(
    () => reportedPhoneUser(holder, slot),
    () => undefined,
  );
  if (!localUser || !reportedUser) return;
  const isReplaced = [localUser, newUser].every(
    ({ name, phone }) => name !== reportedUser.name && digitsOf(phone) !== digitsOf(reportedUser.phone),
  );
  if (isReplaced)
    notices.show(
      { title: translate('phones.replaced', localUser.name), details: translate('phones.replacedBy'), tone: 'error' },
      10,
    );
}
