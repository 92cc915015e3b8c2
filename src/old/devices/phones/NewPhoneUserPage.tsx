import { compareStructural } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import { refusalText, showRefusal } from '../../../core/api/showRefusal';
import type { PhoneUser } from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { showAlert } from '../../../ui/dialogs/showAlert';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useIsShown } from '../../../ui/navigation/page';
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
  const isShown = useIsShown();
  const [user, setUser] = useState(emptyUser);
  const showFailure = (failure: unknown) => {
    if (!isShown()) return showRefusal(notices, failure);
    const actions = [{ id: 'phones.error.close', label: translate('Close') }];
    void showAlert(navigator, { title: translate('Error'), text: refusalText(failure), actions });
  };
  const { isBusy, run } = useTaskRunner(showFailure);
  const change = (changes: Partial<PhoneUser>) => setUser({ ...user, ...changes });
  const newUser = { ...user, name: user.name.trim(), phone: typedPhone(user.phone) };
  const [addition] = useState(() => new PhoneUserAddition(holder, app));

  const add = async () => {
    const problem = problemText(newUser);
    if (problem) return notices.show({ title: problem, tone: 'error' });
    // The phone user is added even if the app goes to the background now.
    const endWork = foreground.keepActive();
    await run(async () => {
      if (await addition.add(newUser, showFailure)) close();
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
