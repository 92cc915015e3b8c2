/*
 * Guides the user through joining the controller's own network and then opens the page that sends
 * the credentials. The help texts and the pictured network name depend on the controller, while
 * the credentials are passed on untouched. A successful set-up closes this page too, so the result
 * travels back through the guide.
 */
import { observer } from 'mobx-react-lite';
import { ControllerPicture } from '../../../controls/hardware/ControllerPicture';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import AccessPointPage from './AccessPointPage';
import { networkHelp, passwordHelp, receivesBroadcasts } from './controller';
import styles from './guide.module.css';
import { type GuidePageProps, NetworkPicture, Steps } from './parts';

/** Asks the user to join the controller's own network with the phone. */
export default observer(function AccessPointGuidePage({ credentials, controller, close }: GuidePageProps) {
  const navigator = useNavigator();
  // The button for the phone's settings asserts that `platform.wifi` exists, so this page needs a
  // platform with Wi-Fi support.
  const { platform } = useApp();
  const continueSetup = async () => {
    // Only a true result closes this page. If the next page ends without one, the user is back at
    // these steps and can continue again.
    if (await navigator.push(AccessPointPage, { credentials })) close(true);
  };
  // Either help text can be missing, and its paragraph is then left out.
  const network = networkHelp(controller);
  const password = passwordHelp(controller);
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi setup')} />}>
      <div className={styles.page}>
        <Steps>
          <>
            <p>{translate('wifiGuide.pressSet')}</p>
            <ControllerPicture line={controller.line} />
          </>
          <>
            <p>{translate('wifiGuide.joinSystem')}</p>
            {network && <p className={styles.fact}>{network}</p>}
            <NetworkPicture name={receivesBroadcasts(controller) ? 'qelvoControl_v…' : 'QelvoControl_v3.2_…'} />
            {password && <p className={styles.fact}>{password}</p>}
            <Button
              kind="plain"
              label={translate('Перейти к настройкам Wi-Fi в телефоне')}
              onPress={() => platform.wifi!.openSettings('wifi')}
              id="wifi.settings"
            />
          </>
          <p>{translate('wifiGuide.joinedContinue')}</p>
        </Steps>
        <Button label={translate('Continue')} onPress={() => void continueSetup()} id="wifi.continue" />
      </div>
    </PageFrame>
  );
});
