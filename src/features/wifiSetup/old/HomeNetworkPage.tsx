/*
 * Collects a network name and password in one shared EnteredNetwork and hands them to HoldSetPage.
 * Both fields write into that object, and the action in the title bar stays disabled until its
 * values are valid. The result of the pushed page then decides whether this page closes as well.
 */
import { observer } from 'mobx-react-lite';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';
import styles from './guide.module.css';
import HoldSetPage from './HoldSetPage';
import { NameField, PasswordField, useEnteredNetwork } from './networkFields';

/** Asks for the network that a new controller should join before it can be added. Closes with true once it has it. */
export default observer(function HomeNetworkPage({ close }: { close: (isDone?: boolean) => void }) {
  const navigator = useNavigator();
  const network = useEnteredNetwork();
  const connect = async () => {
    const { credentials } = network;
    // The controller is passed on without a serial number and with an empty model line, since none
    // is known at this point. A falsy result leaves this page open, so the entered values can be
    // used again.
    if (await navigator.push(HoldSetPage, { credentials, controller: { line: '' } })) close(true);
  };
  const action = (
    <Button
      kind="text"
      label={translate('Connect')}
      isDisabled={!network.isReady}
      onPress={() => void connect()}
      id="wifi.connect"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi')} action={action} />}>
      <div className={styles.page}>
        <p>{translate('wifiGuide.beforeCloud')}</p>
        <p>{translate('wifiGuide.whichNetwork')}</p>
      </div>
      <Section look="card" title={translate('Enter manually')}>
        <NameField network={network} look="row" />
        <PasswordField network={network} look="row" />
      </Section>
    </PageFrame>
  );
});
