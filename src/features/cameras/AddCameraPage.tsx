import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { scanLabel } from '../../controls/addDevice/scanLabel';
import { showFailure } from '../../controls/showFailure';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useTaskRunner } from '../../ui/useTaskRunner';
import type { CameraList } from './cameraList';
import styles from './cameras.module.css';

/** The only type of camera that the app can show. */
const cameraType = 'zaridi';

interface AddCameraPageProps {
  list: CameraList;
  close: () => void;
}

export default observer(function AddCameraPage({ list, close }: AddCameraPageProps) {
  const app = useApp();
  const navigator = useNavigator();
  const { notices } = app;
  const [name, setName] = useState('');
  const [uid, setUid] = useState('');
  const [password, setPassword] = useState('');
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure));
  const isComplete = Boolean(uid.trim() && password);

  const scan = () =>
    run(async () => {
      const code = await scanLabel({ app, navigator }, (text) => text);
      if (code?.trim()) setUid(code.trim());
      if (code === undefined)
        notices.show({
          title: translate('Unable to open the scanner. Check camera permission.'),
          tone: 'error',
        });
    });
  const save = async () => {
    if (!isComplete) return;
    await run(() => list.add({ uid: uid.trim(), name: name.trim() || uid.trim(), type: cameraType, password }), close);
  };
  return (
    <PageFrame bar={<TitleBar title={translate('camera.add')} />}>
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          void save();
        }}
      >
        <TextField label={translate('Name')} value={name} onChange={setName} enterKeyHint="next" id="camera.name" />
        <TextField
          label="UID"
          value={uid}
          onChange={setUid}
          enterKeyHint="next"
          trailing={
            <Button
              kind="round"
              icon="assets/icons/qr.svg"
              label={translate('camera.scan')}
              onPress={() => void scan()}
              id="camera.scan"
            />
          }
          id="camera.uid"
        />
        <TextField
          kind="password"
          label={translate('Password')}
          value={password}
          onChange={setPassword}
          autoComplete="off"
          enterKeyHint="done"
          id="camera.password"
        />
        <p className={styles.hint}>{translate('camera.addHint')}</p>
        <Button label={translate('Add')} isSubmit isBusy={isBusy} isDisabled={!isComplete} id="camera.save" />
      </form>
    </PageFrame>
  );
});
