import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useState } from 'react';
import { translate } from '../../../core/texts/translate';
import type { PhoneWifi, WifiCredentials } from '../../../platform/wifi';
import { Button } from '../../../ui/basics/Button';
import { Spinner } from '../../../ui/basics/Spinner';
import type { Step } from '../../../ui/decide/decision';
import { Broadcast, type ControllerAnswer } from '../broadcast';
import { CheckLine } from './kit';
import styles from './steps.module.css';

/** Without an answer, the user has heard the controller's beeps. */
export type SendingOutcome = { answer?: ControllerAnswer } | 'manual';

interface SendingStepProps {
  wifi: PhoneWifi;
  credentials: WifiCredentials;
  step: Step<SendingOutcome>;
}

const longestWait = 60;

/** Broadcasts the network while the step is visible, anew each time that it is shown. */
export const SendingStep = observer(function SendingStep({ wifi, credentials, step }: SendingStepProps) {
  const [broadcast] = useState(() => new Broadcast(wifi, credentials, longestWait));
  useLayoutEffect(() => {
    broadcast.start();
    return () => broadcast.stop();
  }, [broadcast]);
  useEffect(
    () =>
      when(
        () => broadcast.answer !== undefined,
        () => step.answer({ answer: broadcast.answer }),
      ),
    [broadcast, step],
  );
  const { secondsLeft, answer } = broadcast;
  const heardLabel = translate('Wi-Fi setup heard beeps');
  if (secondsLeft || answer)
    return (
      <div className={styles.body}>
        <div className={styles.sending}>
          <Spinner size={32} />
          <p className={styles.seconds} role="timer">
            {translate('Wi-Fi setup seconds left', secondsLeft)}
          </p>
          <p className={styles.small}>{translate('Wi-Fi setup sending hint')}</p>
        </div>
        <Button label={heardLabel} onPress={() => step.answer({})} id="wifi.heard" />
      </div>
    );
  return (
    <div className={styles.body}>
      <CheckLine
        status="failed"
        title={translate('Wi-Fi setup no answer')}
        subtitle={translate('Wi-Fi setup no answer reasons')}
      />
      <Button label={translate('Try again')} onPress={() => broadcast.start()} id="wifi.again" />
      <Button kind="plain" label={heardLabel} onPress={() => step.answer({})} id="wifi.heard" />
      <Button kind="plain" label={translate('Setup manually')} onPress={() => step.answer('manual')} id="wifi.manual" />
    </div>
  );
});
