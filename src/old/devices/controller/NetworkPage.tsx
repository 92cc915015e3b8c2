import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './controller.module.css';

interface NetworkPageProps {
  name: string;
  /** The password that the controller already uses for the network. */
  currentPassword?: string;
  /** Resolves to false if the cloud has refused the network. The user has then been notified. */
  join: (password: string) => Promise<boolean>;
  close: () => void;
}

/**
 * Asks for the password of a Wi-Fi network; '' means an open one. The page stays open until the cloud has accepted it.
 */
export const NetworkPage = observer(function NetworkPage(props: NetworkPageProps) {
  const { name, currentPassword = '', join, close } = props;
  const [password, setPassword] = useState(currentPassword);
  const { isBusy, run } = useTaskRunner(() => {});
  const connect = () => void run(async () => (await join(password)) && close());
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('Wi-Fi')}
          leading={<Button kind="text" label={translate('Cancel')} onPress={close} id="wifi.cancel" />}
          action={
            <Button kind="text" label={translate('Connect')} isBusy={isBusy} onPress={connect} id="wifi.connect" />
          }
        />
      }
    >
      <div className={styles.page} inert={isBusy}>
        <Section title={translate('Имя сети')} look="card">
          <Row title={name} id="wifi.name" />
        </Section>
        <Section title={translate('Network password')} look="card">
          <TextField
            look="row"
            kind="password"
            placeholder={translate('Password')}
            value={password}
            onChange={setPassword}
            onEnter={connect}
            autoComplete="off"
            id="wifi.password"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
