import { observer } from 'mobx-react-lite';
import { useEffect, useId, useState } from 'react';
import { Switch } from 'react-aria-components/Switch';
import { isNetworkName } from '../../../core/model/wifiCredentials';
import { translate } from '../../../core/texts/translate';
import type { Lifecycle } from '../../../platform/lifecycle';
import type { JoinedNetwork, PhoneWifi } from '../../../platform/wifi';
import { Button } from '../../../ui/basics/Button';
import type { Step } from '../../../ui/decide/decision';
import { isSystemNetwork } from '../accessPoint';
import { bandOf, PhoneWatch } from '../phoneWatch';
import { CheckLine } from './kit';
import styles from './steps.module.css';

interface PhoneCheckStepProps {
  wifi: PhoneWifi;
  lifecycle: Lifecycle;
  step: Step<JoinedNetwork>;
}

/** Checks that the phone is on the network that the controller should join, and that controllers can use it. */
export const PhoneCheckStep = observer(function PhoneCheckStep({ wifi, lifecycle, step }: PhoneCheckStepProps) {
  const [watch] = useState(() => new PhoneWatch(wifi, lifecycle));
  useEffect(() => watch.start(), [watch]);
  const { location, network, homeNetwork, isReady } = watch;
  return (
    <div className={styles.body}>
      {location && network ? (
        <div>
          <LocationLine watch={watch} wifi={wifi} />
          <NetworkLine watch={watch} wifi={wifi} />
          {homeNetwork && <BandLine watch={watch} wifi={wifi} home={homeNetwork} />}
        </div>
      ) : (
        <CheckLine status="waiting" title={translate('Wi-Fi setup checking phone')} />
      )}
      <p className={styles.small}>{translate('Wi-Fi setup tips')}</p>
      <Button
        label={translate('Continue')}
        isDisabled={!isReady}
        onPress={() => homeNetwork && step.answer(homeNetwork)}
        id="wifi.continue"
      />
    </div>
  );
});

interface LineProps {
  watch: PhoneWatch;
  wifi: PhoneWifi;
}

const LocationLine = observer(function LocationLine({ watch, wifi }: LineProps) {
  const { location } = watch;
  const title = translate('Wi-Fi setup location');
  switch (location) {
    case 'granted':
      return <CheckLine status="ok" title={title} />;
    case 'denied':
      return (
        <CheckLine
          status="failed"
          title={title}
          subtitle={translate('Wi-Fi setup location why')}
          action={{ label: translate('Allow'), onPress: () => void watch.askForLocation() }}
        />
      );
    case 'blocked':
      return (
        <CheckLine
          status="failed"
          title={title}
          subtitle={translate('Wi-Fi setup location denied')}
          action={{ label: translate('Open settings'), onPress: () => wifi.openSettings('app') }}
        />
      );
    case 'off':
      return (
        <CheckLine
          status="failed"
          title={title}
          subtitle={translate('Wi-Fi setup location off')}
          action={{ label: translate('Wi-Fi setup turn on location'), onPress: () => wifi.openSettings('location') }}
        />
      );
    default:
      return null;
  }
});

const NetworkLine = observer(function NetworkLine({ watch, wifi }: LineProps) {
  const { joinedNetwork, network } = watch;
  const action = { label: translate('Wi-Fi setup open Wi-Fi settings'), onPress: () => wifi.openSettings('wifi') };
  const routerHint = translate('Wi-Fi setup connect to router');
  if (joinedNetwork) {
    const { ssid } = joinedNetwork;
    if (isSystemNetwork(ssid)) {
      const title = translate('Wi-Fi setup phone on system network', ssid);
      return <CheckLine status="failed" title={title} subtitle={routerHint} action={action} />;
    }
    const title = translate('Wi-Fi setup phone network', ssid);
    return isNetworkName(ssid) ? (
      <CheckLine status="ok" title={title} subtitle={translate('Wi-Fi setup phone network hint')} />
    ) : (
      <CheckLine status="failed" title={title} subtitle={translate('Wi-Fi SSID byte limit')} />
    );
  }
  if (network === 'hidden') {
    const why = translate('Wi-Fi setup location why');
    return <CheckLine status="failed" title={translate('Wi-Fi setup name hidden')} subtitle={why} />;
  }
  const title = translate(network === 'off' ? 'Wi-Fi setup wifi off' : 'Wi-Fi setup not connected');
  return <CheckLine status="failed" title={title} subtitle={routerHint} action={action} />;
});

const looksLike5GHz = /(^|[^0-9a-z])5[ ._-]?g(hz)?([^a-z0-9]|$)/i;

const BandLine = observer(function BandLine({ watch, wifi, home }: LineProps & { home: JoinedNetwork }) {
  const titleId = useId();
  const band = bandOf(home);
  const hint = translate('Wi-Fi setup band hint');
  if (band === '2.4') return <CheckLine status="ok" title={translate('Wi-Fi setup band ok')} />;
  if (band) {
    const action = { label: translate('Wi-Fi setup open Wi-Fi settings'), onPress: () => wifi.openSettings('wifi') };
    return (
      <CheckLine status="failed" title={translate('Wi-Fi setup band wrong', band)} subtitle={hint} action={action} />
    );
  }
  return (
    <CheckLine
      status={watch.isBandConfirmed ? 'ok' : 'warning'}
      title={translate('Wi-Fi setup band confirm')}
      titleId={titleId}
      subtitle={looksLike5GHz.test(home.ssid) ? translate('Wi-Fi setup band name looks 5') : hint}
      trailing={
        <Switch
          className={styles.switch!}
          aria-labelledby={titleId}
          isSelected={watch.isBandConfirmed}
          onChange={(isOn) => watch.confirmBand(isOn)}
          data-testid="wifi.band"
        >
          <span className={styles.track} />
        </Switch>
      }
    />
  );
});
