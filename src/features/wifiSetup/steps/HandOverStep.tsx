import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useState } from 'react';
import { translate } from '../../../core/texts/translate';
import type { PhoneWifi, WifiCredentials } from '../../../platform/wifi';
import { Button } from '../../../ui/basics/Button';
import type { Step } from '../../../ui/decide/decision';
import { HandOver, type HandedOver } from '../accessPoint';
import { CheckLine } from './kit';
import styles from './steps.module.css';

interface HandOverStepProps {
  wifi: PhoneWifi;
  credentials: WifiCredentials;
  step: Step<HandedOver>;
}

/** Sends the network to the controller over its access point. */
export const HandOverStep = observer(function HandOverStep({ wifi, credentials, step }: HandOverStepProps) {
  const [run] = useState(() => new HandOver(wifi, credentials));
  useLayoutEffect(() => {
    void run.start();
    return () => run.stop();
  }, [run]);
  useEffect(
    () =>
      when(
        () => run.result !== undefined,
        () => step.answer(run.result!),
      ),
    [run, step],
  );
  const { failure } = run;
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
      <Button label={translate('Try again')} onPress={() => void run.start()} id="wifi.again" />
    </div>
  );
});
