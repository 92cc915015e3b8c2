/*
 * Gathers the credentials for a controller that may already be known, then picks the way to
 * deliver them. The fields fill one EnteredNetwork, and submitting the form passes its credentials
 * and the controller to the next page. A controller that can hear broadcasts goes to HoldSetPage,
 * and any other goes to AccessPointGuidePage.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { modelLineOfRecord } from '../../../controls/old/modelLineOfRecord';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import AccessPointGuidePage from './AccessPointGuidePage';
import { type GuidedController, receivesBroadcasts } from './controller';
import styles from './guide.module.css';
import HoldSetPage from './HoldSetPage';
import { NameField, PasswordField, useEnteredNetwork } from './networkFields';
import { Face, Steps } from './parts';

interface NetworkEntryPageProps {
  system?: SystemRecord;
  /** The controller's serial number, if it isn't the one in the record. */
  serial?: string;
  /**
   * Takes precedence over both the serial number and the record.
   */
  sample?: GuidedController;
  close: (isDone?: boolean) => void;
}

/** Asks for the home network that a controller should join. Closes with true once the controller has it. */
export default observer(function NetworkEntryPage({ system, serial, sample, close }: NetworkEntryPageProps) {
  const navigator = useNavigator();
  const network = useEnteredNetwork();
  // The initializer runs only once, so the controller stays the same object even if the props
  // change later. Without a sample, an explicit serial number wins over the one in the record.
  // With neither, the serial number stays undefined.
  const [controller] = useState<GuidedController>(
    () => sample ?? { serial: serial ?? system?.ident, line: system ? modelLineOfRecord(system) : '' },
  );
  const continueSetup = async () => {
    const props = { credentials: network.credentials, controller };
    // Only a serial number of exactly 12 characters counts here. One of 15 characters, or none at
    // all, leads to the access point guide.
    const isDone = receivesBroadcasts(controller)
      ? await navigator.push(HoldSetPage, props)
      : await navigator.push(AccessPointGuidePage, props);
    if (isDone) close(true);
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi setup')} />}>
      <form
        className={styles.page}
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the app.
          event.preventDefault();
          // Checked here too, so that a submit event can't go on with incomplete entries.
          if (network.isReady) void continueSetup();
        }}
      >
        <Face />
        <Steps>
          <p>{translate('wifiGuide.joinHome')}</p>
          <>
            <p>{translate('wifiGuide.enterName')}</p>
            <NameField network={network} />
          </>
          <>
            <p>{translate('wifiGuide.enterPassword')}</p>
            <PasswordField network={network} />
          </>
        </Steps>
        <Button
          kind={network.isReady ? 'main' : 'plain'}
          label={translate(network.isReady ? 'Continue' : 'Fill all fields')}
          isSubmit
          isDisabled={!network.isReady}
          id="wifi.continue"
        />
      </form>
    </PageFrame>
  );
});
