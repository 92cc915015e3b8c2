/*
 * Shows one `AccessPointRun` from progress to outcome. The run's `state` picks the view and the
 * action in the title bar, and its `transfer` holds what the controller reported or why it failed.
 * Two effects work beside the views: one shows a notice when the phone wasn't on the right
 * network, the other opens a summary once there is a result. The line at the top follows the
 * phone's network through `run.watch`.
 */
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { translate } from '../../../core/texts/translate';
import type { WifiCredentials } from '../../../platform/wifi';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { showAlert } from '../../../ui/dialogs/showAlert';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useHolder, useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import type { ReportedSettings } from '../accessPoint';
import { AccessPointRun } from './accessPointRun';
import styles from './guide.module.css';
import { Countdown, Face } from './parts';

interface AccessPointPageProps {
  credentials: WifiCredentials;
  /**
   * True tells the page below that the set-up is done, and that page then closes as well.
   */
  close: (isDone?: boolean) => void;
}

/** Sends the network to the controller whose access point the phone has joined, and shows what it has stored. */
export default observer(function AccessPointPage({ credentials, close }: AccessPointPageProps) {
  const { platform, notices } = useApp();
  const navigator = useNavigator();
  // "Try again" starts this same run again, so the credentials stay the ones the page was opened
  // with.
  const run = useHolder(() => new AccessPointRun(platform.wifi!, platform.lifecycle, credentials));
  const { state, secondsLeft, wasJoined, transfer } = run;
  // Used twice: for the passing notice and for the box that stays in the failed view.
  const notJoinedNotice = { title: translate('wifiGuide.notJoined'), details: translate('wifiGuide.notJoinedHint') };
  // As an effect event it sees the current texts without being a dependency, so a new render alone
  // doesn't repeat the notice.
  const showNotJoined = useEffectEvent(() => notices.show({ ...notJoinedNotice, tone: 'error' }));

  useEffect(() => {
    // Only false brings up the notice; an undefined value doesn't. The failed view tests
    // `!wasJoined` instead, so its hint appears in both cases.
    if (wasJoined === false) showNotJoined();
  }, [wasJoined]);
  // `when` fires once at most, and a failed try leaves it waiting for a later result. The effect
  // returns its disposer, so leaving the page ends the wait.
  useEffect(
    () =>
      when(
        () => transfer.result !== undefined,
        () =>
          void showAlert(navigator, {
            title: translate('Ready'),
            text: summaryOf(transfer.result!),
            actions: [{ id: 'close', label: translate('Close') }],
          }),
      ),
    [transfer, navigator],
  );

  const isRunning = state === 'running';
  // All the entries are built and `state` picks one. A failed run has no action here, because its
  // view offers "Try again".
  const action = {
    done: <Button kind="text" label={translate('Close')} onPress={() => close(true)} id="wifi.close" />,
    running: <Button kind="text" label={translate('Cancel')} onPress={() => run.cancel()} id="wifi.cancel" />,
    failed: undefined,
  }[state];
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi setup')} action={action} />}>
      <div className={styles.page}>
        <PhoneLine run={run} />
        <Face sign={isRunning ? 'processing' : state === 'done' ? 'ok' : 'fail'} />
        {state === 'done' && (
          <>
            <p className={styles.text}>{translate('wifiGuide.done')}</p>
            <p className={styles.fact}>S/N: {transfer.result?.serial ?? '?'}</p>
            <Button label={translate('Great!')} onPress={() => close(true)} id="wifi.done" />
          </>
        )}
        {isRunning && (
          <>
            <p className={styles.text}>{translate('wifiGuide.settingUp')}</p>
            <Countdown before={translate('Wait')} seconds={secondsLeft} after={translate('sec')} />
          </>
        )}
        {state === 'failed' && (
          <>
            <p className={styles.text}>
              {translate(transfer.failure === 'notApplied' ? 'Wi-Fi setup system not applied' : 'wifiGuide.failed')}
            </p>
            {!wasJoined && transfer.failure !== 'notApplied' && (
              <div className={styles.notice}>
                <strong>{notJoinedNotice.title}</strong>
                <p>{notJoinedNotice.details}</p>
              </div>
            )}
            <Button label={translate('Try again')} onPress={() => run.start()} id="wifi.again" />
          </>
        )}
      </div>
    </PageFrame>
  );
});

/** The phone's current network. Opens the phone's settings. */
const PhoneLine = observer(function PhoneLine({ run }: { run: AccessPointRun }) {
  const { platform } = useApp();
  const { network, joinedNetwork } = run.watch;
  // Three cases follow: nowhere, a network with a known name, and a joined network whose name the
  // phone doesn't give, for which the hidden text is shown.
  const isNowhere = network === 'off' || network === 'none';
  return (
    <p className={styles.text}>
      <Pressable onPress={() => platform.wifi!.openSettings('wifi')} data-testid="wifi.settings">
        {translate(isNowhere ? 'wifiGuide.phoneNowhere' : 'wifiGuide.phoneJoined')}
      </Pressable>{' '}
      {joinedNetwork && translate('wifiGuide.phoneNetwork', joinedNetwork.ssid)}
      {!joinedNetwork && !isNowhere && translate('wifiGuide.phoneHidden')}
    </p>
  );
});

/**
 * The password appears only as dots, one for each code point: `warm-house` gives ten, and a simple
 * emoji one, where `length` would count two. An empty password gives no dots, which differs from
 * the `?` for one that wasn't reported.
 */
const summaryOf = ({ serial = '?', ssid = '?', password }: ReportedSettings) =>
  `S/N: ${serial}\nSSID: ${ssid}\npass: ${password === undefined ? '?' : '•'.repeat([...password].length)}`;
