import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { translate } from '../../../core/texts/translate';
import { buildSettings } from '../../../platform/buildSettings';
import type { Lifecycle } from '../../../platform/lifecycle';
import type { PhoneWifi } from '../../../platform/wifi';
import { Button } from '../../../ui/basics/Button';
import type { Step } from '../../../ui/decide/decision';
import { isSystemNetwork } from '../accessPoint';
import { PhoneWatch } from '../phoneWatch';
import { CheckLine, WifiSettingsButton } from './kit';
import styles from './steps.module.css';

interface SystemNetworkStepProps {
  wifi: PhoneWifi;
  lifecycle: Lifecycle;
  step: Step<true>;
}

/** Waits until the phone has joined the controller's own network. */
export const SystemNetworkStep = observer(function SystemNetworkStep({
  wifi,
  lifecycle,
  step,
}: SystemNetworkStepProps) {
  const [watch] = useState(() => new PhoneWatch(wifi, lifecycle));
  useEffect(() => watch.start(), [watch]);
  const { network, joinedNetwork } = watch;
  const isJoined = joinedNetwork !== undefined && isSystemNetwork(joinedNetwork.ssid);
  const digits = buildSettings.accessPoint?.passwordDigits;
  return (
    <div className={styles.body}>
      <p className={styles.small}>{translate('Wi-Fi setup system network name')}</p>
      {digits && <p className={styles.small}>{translate('Wi-Fi setup system network password', digits)}</p>}
      <WifiSettingsButton wifi={wifi} />
      {!network && <CheckLine status="waiting" title={translate('Wi-Fi setup checking phone')} />}
      {isJoined && <CheckLine status="ok" title={translate('Wi-Fi setup phone network', joinedNetwork.ssid)} />}
      {network === 'hidden' && <CheckLine status="warning" title={translate('Wi-Fi setup name hidden')} />}
      {network && !isJoined && network !== 'hidden' && (
        <CheckLine
          status="waiting"
          title={translate('Wi-Fi setup waiting system network')}
          subtitle={translate('Wi-Fi setup stay without internet')}
        />
      )}
      <Button
        label={translate('Continue')}
        isDisabled={!isJoined && network !== 'hidden'}
        onPress={() => step.answer(true)}
        id="wifi.continue"
      />
    </div>
  );
});
