import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TextField } from '../../../ui/fields/TextField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { BackButton } from '../../../ui/navigation/BackButton';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import styles from './controller.module.css';

interface NetworkPageProps {
  name: string;
  /** The password that the controller already uses for the network. */
  currentPassword?: string;
  close: (password?: string) => void;
}

/** Asks for the password of a Wi-Fi network; '' means an open one. */
export const NetworkPage = observer(function NetworkPage({ name, currentPassword = '', close }: NetworkPageProps) {
  const [password, setPassword] = useState(currentPassword);
  const connect = () => close(password);
  return (
    <PageFrame
      bar={
        <TitleBar
          title={translate('Wi-Fi')}
          leading={<BackButton label={translate('Cancel')} onPress={() => close()} id="wifi.cancel" />}
          action={<Button kind="text" label={translate('Connect')} onPress={connect} id="wifi.connect" />}
        />
      }
    >
      <div className={styles.page}>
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
