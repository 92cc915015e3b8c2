import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useState } from 'react';
import { translate } from '../../../core/texts/translate';
import type { PhoneWifi, WifiCredentials } from '../../../platform/wifi';
import { Button } from '../../../ui/basics/Button';
import type { Step } from '../../../ui/decide/decision';
import { NetworkTransfer, type ReportedSettings } from '../accessPoint';
import { CheckLine } from './kit';
import styles from './steps.module.css';

interface AccessPointStepProps {
  wifi: PhoneWifi;
  credentials: WifiCredentials;
  step: Step<ReportedSettings>;
}

/** Sends the network to the controller over its access point. */
export const AccessPointStep = observer(function AccessPointStep({ wifi, credentials, step }: AccessPointStepProps) {
  const [transfer] = useState(() => new NetworkTransfer(wifi, credentials));
  useLayoutEffect(() => {
    void transfer.start();
    return () => transfer.stop();
  }, [transfer]);
  useEffect(
    () =>
      when(
        () => transfer.result !== undefined,
        () => step.answer(transfer.result!),
      ),
    [transfer, step],
  );
  const { failure } = transfer;
  if (!failure) return <CheckLine status="waiting" title={translate('Wi-Fi setup sending to system')} />;
  return (
    <div className={styles.body}>
      {failure === 'notApplied' ? (
        <CheckLine status="failed" title={translate('Wi-Fi setup system not applied')} />
      ) : (
        <CheckLine
          status="failed"
          title={translate('Wi-Fi setup system silent')}
          subtitle={translate('Wi-Fi setup system silent hint')}
        />
      )}
      <Button label={translate('Try again')} onPress={() => void transfer.start()} id="wifi.again" />
    </div>
  );
});
