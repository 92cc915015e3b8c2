/*
 * Shows how to make the controller listen, with a picture for its line, and then opens the page
 * that broadcasts the credentials. It can't tell whether the controller really listens, so
 * "Continue" is available from the start.
 */
import { observer } from 'mobx-react-lite';
import { ControllerPicture } from '../../../controls/hardware/ControllerPicture';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import BroadcastPage from './BroadcastPage';
import styles from './guide.module.css';
import { type GuidePageProps, Steps } from './parts';

/** Asks the user to make the controller listen. */
export default observer(function HoldSetPage({ credentials, controller, close }: GuidePageProps) {
  const navigator = useNavigator();
  const continueSetup = async () => {
    // Closes only after a true result; otherwise this page stays, and the user can repeat the
    // steps and continue with the same credentials.
    if (await navigator.push(BroadcastPage, { credentials, controller })) close(true);
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi setup')} />}>
      <div className={styles.page}>
        <Steps>
          <>
            <p>{translate('wifiGuide.holdSet')}</p>
            <ControllerPicture line={controller.line} />
          </>
          <p>{translate('wifiGuide.thenContinue')}</p>
        </Steps>
        <Button label={translate('Continue')} onPress={() => void continueSetup()} id="wifi.continue" />
      </div>
    </PageFrame>
  );
});
