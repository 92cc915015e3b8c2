/*
 * Runs the set-up as a sequence of questions, each waiting for the answer of the one before. It
 * asks for the network and password, has the user prepare the controller, and then broadcasts the
 * credentials. If the user chooses the manual way there, the same credentials are sent through the
 * controller's own access point instead. Both ways end with a final step whose answer makes the
 * result true.
 */
import type { App } from '../../core/app';
import { translate } from '../../core/texts/translate';
import type { JoinedNetwork, WifiCredentials } from '../../platform/wifi';
import { decide } from '../../ui/decide/decide';
import type { Ask } from '../../ui/decide/decision';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { ReportedSettings } from './accessPoint';
import { type ControllerAnswer, protocolNames } from './broadcast';
import { AccessPointStep } from './steps/AccessPointStep';
import { DoneStep, InstructionStep } from './steps/kit';
import { PasswordStep } from './steps/PasswordStep';
import { PhoneCheckStep } from './steps/PhoneCheckStep';
import { type SendingOutcome, SendingStep } from './steps/SendingStep';
import { SystemNetworkStep } from './steps/SystemNetworkStep';

/** Connects a controller to the phone's Wi-Fi, if need be over its own access point. Returns whether that worked. */
export async function setUpWifi(navigator: AppNavigator, app: Pick<App, 'platform'>): Promise<boolean> {
  const { wifi, lifecycle } = app.platform;
  // Without Wi-Fi access on the platform, no step is shown and the set-up counts as not done.
  if (!wifi) return false;

  const askForNetwork = async (ask: Ask): Promise<WifiCredentials> => {
    // The step answers with the network it found, so the user types only the password. The bssid
    // is kept to name the exact access point.
    const { ssid, bssid } = await ask<JoinedNetwork>({
      title: translate('Wi-Fi setup'),
      subtitle: translate('Wi-Fi setup prepare message'),
      content: (step) => <PhoneCheckStep wifi={wifi} lifecycle={lifecycle} step={step} />,
    });
    // The id contains the network's name, which keeps the password step of one network apart from
    // that of another.
    const password = await ask<string>({
      id: `password ${ssid}`,
      title: ssid,
      subtitle: translate('Wi-Fi setup password message'),
      content: (step) => <PasswordStep step={step} />,
    });
    return { ssid, bssid, password };
  };

  // Takes the credentials that were already entered, so the user doesn't have to repeat them.
  const setUpManually = async (ask: Ask, credentials: WifiCredentials): Promise<true> => {
    const { ssid, password } = credentials;
    await ask<true>({
      title: translate('Setup manually'),
      content: (step) => (
        <InstructionStep
          text={translate('Wi-Fi setup press SET')}
          button={translate('Continue')}
          onPress={() => step.answer(true)}
        />
      ),
    });
    // Has to come before the transfer, which reaches the controller through its own network.
    await ask<true>({
      title: translate('Wi-Fi setup join system title'),
      content: (step) => <SystemNetworkStep wifi={wifi} lifecycle={lifecycle} step={step} />,
    });
    // The key is the password, so React builds the step anew when it changes. Otherwise a kept
    // step could go on with state from the earlier password.
    const { serial } = await ask<ReportedSettings>({
      id: 'access-point',
      title: translate('Wi-Fi setup sending title'),
      content: (step) => <AccessPointStep key={password} wifi={wifi} credentials={credentials} step={step} />,
    });
    // The controller has reported its settings by now, so there is no way back to the sending
    // step.
    return ask<true>({
      title: translate('Wi-Fi setup done title'),
      canGoBack: false,
      content: (step) => (
        <DoneStep
          title={translate('Wi-Fi setup done manual', ssid)}
          subtitle={serial && `S/N: ${serial}`}
          home={{ ssid, wifi }}
          onPress={() => step.answer(true)}
        />
      ),
    });
  };

  const isDone = await decide(navigator, async (ask) => {
    const credentials = await askForNetwork(ask);
    // Stands before the sending step, so that the controller is ready to listen when the broadcast
    // begins.
    await ask<true>({
      title: translate('Wi-Fi setup mode title'),
      content: (step) => (
        <InstructionStep
          text={translate('Wi-Fi setup hold SET')}
          button={translate('Wi-Fi setup indicator blinks')}
          onPress={() => step.answer(true)}
        />
      ),
    });
    const { bssid, password } = credentials;
    // A step keeps its state for "Back". The key resets this one if the password or the access point has changed.
    const outcome = await ask<SendingOutcome>({
      title: translate('Wi-Fi setup sending title'),
      content: (step) => <SendingStep key={`${bssid} ${password}`} wifi={wifi} credentials={credentials} step={step} />,
    });
    // The outcome is either this word or an object with the controller's answer, so the check also
    // narrows the type for the code below.
    if (outcome === 'manual') return setUpManually(ask, credentials);
    return ask<true>({
      title: translate('Wi-Fi setup done title'),
      canGoBack: false,
      content: (step) => (
        <DoneStep
          title={translate('Wi-Fi setup done auto', credentials.ssid)}
          subtitle={describe(outcome.answer)}
          onPress={() => step.answer(true)}
        />
      ),
    });
  });
  // A sequence that ends without an answer gives no value, which counts as not done.
  return isDone ?? false;
}

/**
 * Joins the address and the protocol's name with a dot. Without an address only the protocol
 * remains, and without an answer the result is undefined, so the last step gets no subtitle.
 */
const describe = (answer: ControllerAnswer | undefined) =>
  answer && [answer.ip && `IP: ${answer.ip}`, protocolNames[answer.protocol]].filter(Boolean).join(' · ');
