import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { App } from '../../core/app';
import {
  fitsController,
  isNetworkName,
  longestNetworkName,
  longestNetworkPassword,
} from '../../core/model/wifiCredentials';
import { commandFailureText } from '../../core/objects/commandResults';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { decide } from '../../ui/decide/decide';
import type { Step } from '../../ui/decide/decision';
import { WideStep } from '../../ui/decide/DecisionPage';
import { byteLimit } from '../../ui/fields/inputFilters';
import { TextField } from '../../ui/fields/TextField';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './wifi.module.css';
import { type JoinResult, WifiLink, type WifiServices } from './wifiLink';

const resultTexts: Readonly<Record<JoinResult, string>> = {
  connected: 'app.wifiConnectedToast',
  wrongPassword: 'app.wifiWrongPassword',
  failed: 'app.wifiFailed',
  noResult: 'app.wifiNoResult',
};

/** The outcome of the last attempt to join a network. */
function outcomeOf({ ssid, result, joinFailure }: WifiLink): string | undefined {
  if (joinFailure) return commandFailureText(joinFailure);
  if (!result) return undefined;
  const text = catalogText(resultTexts[result], { ssid });
  return result === 'wrongPassword' || result === 'noResult' ? `${ssid}: ${text}` : text;
}

/** Why the controller couldn't join this network, or why it can't join any. */
function problemWith(link: WifiLink, ssid: string): string | undefined {
  const { isJoining, result, canJoin, scanFailure } = link;
  // The last attempt may have been for another network.
  const hasFailed = !isJoining && link.ssid === ssid && result !== 'connected';
  const outcome = hasFailed && outcomeOf(link);
  if (outcome) return outcome;
  return canJoin || scanFailure === undefined ? undefined : commandFailureText(scanFailure);
}

/**
 * The outcome of an attempt to join, which the user may have left by "Back". Without one, whether the controller still
 * searches, or why there are no networks to choose from.
 */
function listStatus(link: WifiLink): string | undefined {
  const { isScanning, networks, scanFailure } = link;
  const outcome = outcomeOf(link);
  if (outcome) return outcome;
  if (isScanning) return catalogText('modules.wifi.searchingForNetworks');
  if (networks.length) return undefined;
  return scanFailure ? commandFailureText(scanFailure) : catalogText('app.nothingFound');
}

interface StepProps<T> {
  link: WifiLink;
  step: Step<T>;
}

const NetworkStep = observer(function NetworkStep({ link, step }: StepProps<string | null>) {
  return (
    <WideStep>
      <ProgressLine isBusy={link.isJoining} />
      <p className={styles.note} role="status">
        {link.isScanning && !outcomeOf(link) && <Spinner size={16} />}
        {listStatus(link)}
      </p>
      <Section look="card">
        {link.networks.map(({ ssid, bars }, at) => (
          <Row
            key={`${ssid}${at}`}
            title={ssid}
            description={!isNetworkName(ssid) && translate('Wi-Fi SSID byte limit')}
            leading={bars ? `qci-wifi-signal-${bars}` : 'qci-wifi-no-signal'}
            isDisabled={!isNetworkName(ssid)}
            onPress={() => step.answer(ssid)}
            id={`wifi.network.${ssid}`}
          />
        ))}
        <Row
          title={catalogText('app.wifiOtherNetwork')}
          leading="plus"
          onPress={() => step.answer(null)}
          id="wifi.other"
        />
      </Section>
    </WideStep>
  );
});

const PasswordStep = observer(function PasswordStep(props: StepProps<true> & { ssid: string | null }) {
  const { link, step, ssid } = props;
  const [name, setName] = useState(ssid ?? '');
  const [password, setPassword] = useState('');
  const { isJoining, canJoin } = link;
  const canSubmit = canJoin && fitsController({ ssid: name, password });
  const problem = problemWith(link, name);
  const join = async () => {
    await link.join(name, password);
    if (link.result === 'connected') step.answer(true);
  };
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        if (canSubmit && !isJoining) void join();
      }}
    >
      {ssid === null && (
        <TextField
          label={translate('Network name')}
          value={name}
          onChange={setName}
          filter={byteLimit(longestNetworkName)}
          isDisabled={isJoining}
          autoComplete="off"
          id="wifi.name"
        />
      )}
      <TextField
        label={translate('password')}
        kind="password"
        value={password}
        onChange={setPassword}
        filter={byteLimit(longestNetworkPassword)}
        isDisabled={isJoining}
        autoComplete="off"
        id="wifi.password"
      />
      {problem && (
        <p className={styles.problem} role="alert">
          {problem}
        </p>
      )}
      <Button label={translate('Connect')} isSubmit isBusy={isJoining} isDisabled={!canSubmit} id="wifi.connect" />
    </form>
  );
});

/** Guides the user through connecting a controller to Wi-Fi. If he leaves early, a notice shows the result. */
export async function connectWifi(
  navigator: AppNavigator,
  { access, notices }: Pick<App, 'access' | 'notices'>,
  services: WifiServices,
  systemId: number,
): Promise<void> {
  const { epoch } = access;
  const link = new WifiLink(systemId, services);
  link.open();
  await decide(navigator, async (ask) => {
    const ssid = await ask<string | null>({
      title: catalogText('modules.wifi.connectionWizard'),
      content: (step) => <NetworkStep link={link} step={step} />,
    });
    return ask<true>({
      id: `network ${ssid}`,
      title: ssid ?? catalogText('app.wifiOtherNetworkTitle'),
      canGoBack: true,
      content: (step) => <PasswordStep link={link} ssid={ssid} step={step} />,
    });
  });
  const hasLeftEarly = link.isJoining;
  await when(() => !link.isJoining);
  link.close();
  if (access.epoch !== epoch) return;
  const title = outcomeOf(link);
  if (title && (hasLeftEarly || link.result === 'connected'))
    notices.show({ title, tone: link.result === 'connected' ? 'success' : 'error' });
}
