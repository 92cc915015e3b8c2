import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { showFailure } from '../../../controls/showFailure';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { showAlert } from '../../../ui/dialogs/showAlert';
import { limitText } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import { setPassword } from './changes';
import styles from './controller.module.css';
import { systemOf } from './system';

const passwordLength = 4;
const limitLength = limitText({ characters: passwordLength });

/** Changes a controller's password. The page stays open until the cloud has accepted the new one. */
export default observer(function PasswordPage({ holder, close }: HolderProps & { close: () => void }) {
  const { app, navigator } = useServices();
  const [oldPassword, setOldPassword] = useState('');
  const [newPassword, setNewPassword] = useState('');
  const { isBusy, run } = useTaskRunner((failure) => showFailure(app.notices, failure));

  const refuse = (title: string) =>
    showAlert(navigator, { title, actions: [{ id: 'close', label: translate('Close') }] });
  const save = async () => {
    const { password } = systemOf(holder);
    const isWellFormed = /^\d{4}$/.test(newPassword) && oldPassword.length === passwordLength;
    if (!isWellFormed) return refuse(translate('Pssword must contains of 4 numbers'));
    // An earlier attempt may have set the new password, if only its answer was lost.
    if (password && ![oldPassword, newPassword].includes(password)) return refuse(translate('Wrong old password'));
    await run(async () => {
      if (!(await setPassword(holder, newPassword))) return;
      app.notices.show({ title: translate('Команда смены пароль отправлена.'), tone: 'success' });
      close();
    });
  };
  const field = {
    look: 'row',
    kind: 'password',
    // The default placeholder, "Not set", would say that the controller has no password.
    placeholder: '',
    inputMode: 'tel',
    filter: limitLength,
    autoComplete: 'off',
  } as const;
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('Password')}
          action={
            <Button
              kind="text"
              label={translate('Save')}
              isBusy={isBusy}
              onPress={() => void save()}
              id="password.save"
            />
          }
        />
      }
    >
      <div className={styles.page} inert={isBusy}>
        <Section look="card">
          <TextField
            {...field}
            label={translate('Old password')}
            value={oldPassword}
            onChange={setOldPassword}
            id="password.old"
          />
          <TextField
            {...field}
            label={translate('New password')}
            value={newPassword}
            onChange={setNewPassword}
            id="password.new"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
