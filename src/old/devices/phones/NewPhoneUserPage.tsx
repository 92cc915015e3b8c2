import { compareStructural } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { showFailure } from '../../../controls/showFailure';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import type { PhoneUser } from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { useServices } from '../../../ui/services';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './phones.module.css';
import { problemText, typedPhone } from './phoneText';
import { PhoneUserAddition } from './phoneUserAddition';
import { PhoneUserForm } from './PhoneUserForm';

const emptyUser: PhoneUser = {
  name: '',
  phone: '',
  hasCalls: false,
  hasReports: false,
  hasSecurityTexts: false,
  hasTexts: false,
};

/** Adds a phone user, whom the controller calls and texts. Closes once the cloud has accepted the entry. */
export default observer(function NewPhoneUserPage({ holder, close }: HolderProps & { close: () => void }) {
  const { app, navigator } = useServices();
  const { notices, foreground } = app;
  const [user, setUser] = useState(emptyUser);
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure));
  const change = (changes: Partial<PhoneUser>) => setUser({ ...user, ...changes });
  const newUser = { ...user, name: user.name.trim(), phone: typedPhone(user.phone) };
  const [addition] = useState(() => new PhoneUserAddition(holder, app));

  const add = async () => {
    const problem = problemText(newUser);
    if (problem) return notices.show({ title: problem, tone: 'error' });
    // The phone user is added even if the app goes to the background now.
    const endWork = foreground.keepActive();
    await run(async () => {
      if (await addition.add(newUser)) close();
    });
    endWork();
  };
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('New user')}
          leading={
            <Button kind="text" label={translate('Cancel')} onPress={() => navigator.back()} id="phones.cancel" />
          }
          action={
            <Button kind="text" label={translate('Add')} isBusy={isBusy} onPress={() => void add()} id="phones.add" />
          }
        />
      }
    >
      <UnsavedGuard draft={{ isUnsaved: !isBusy && !compareStructural(newUser, emptyUser) }} save={add} />
      <div className={styles.page} inert={isBusy}>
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
