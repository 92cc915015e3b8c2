/*
 * Runs a `Broadcast` and shows one of three views: an answer, the countdown, or neither, with
 * another try or the manual way. The views follow from `answer` and `secondsLeft` alone, without a
 * state of their own. They don't overlap, since `start` clears the answer and accepting one sets
 * the seconds to 0.
 */
import { observer } from 'mobx-react-lite';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useHolder, useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Broadcast } from '../broadcast';
import AccessPointGuidePage from './AccessPointGuidePage';
import styles from './guide.module.css';
import { Countdown, Face, type GuidePageProps, MarkedText } from './parts';

/**
 * In seconds. The first protocol gets its full 15 and the second the remaining 10.
 */
const longestWait = 25;
/** The placeholder for an unknown serial number. */
const placeholderSerial = '123456789012';

/** Broadcasts the network while the controller listens. */
export default observer(function BroadcastPage({ credentials, controller, close }: GuidePageProps) {
  const navigator = useNavigator();
  const { platform } = useApp();
  // The holder receives `start` and `stop` as its `open` and `close`, so the broadcast is tied to
  // the page and not to a render.
  const { broadcast } = useHolder(() => {
    const broadcast = new Broadcast(platform.wifi!, credentials, longestWait);
    return { broadcast, open: () => broadcast.start(), close: () => broadcast.stop() };
  });
  const { secondsLeft, answer } = broadcast;
  // Serves both "Cancel" and "Ready". Neither sets an answer, so both lead to the view with "Try
  // again" and the manual way.
  const stopBroadcast = () => broadcast.stop();
  const setUpManually = async () => {
    // The manual guide gets a serial number in any case; `isSample` marks the placeholder as not
    // being the controller's own.
    const controllerToJoin = controller.serial
      ? controller
      : { ...controller, serial: placeholderSerial, isSample: true };
    // Success by the manual way counts as success of this page too.
    if (await navigator.push(AccessPointGuidePage, { credentials, controller: controllerToJoin })) close(true);
  };
  const cancel = secondsLeft > 0 && (
    <Button kind="text" label={translate('Cancel')} onPress={stopBroadcast} id="wifi.cancel" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi setup')} action={cancel} />}>
      <div className={styles.page}>
        {answer && (
          <>
            <Face sign="ok" />
            <p className={styles.text}>{translate('wifiGuide.done')}</p>
            <Button label={translate('Great!')} onPress={() => close(true)} id="wifi.done" />
          </>
        )}
        {secondsLeft > 0 && (
          <>
            <Face sign="processing" />
            <Countdown before={translate('Wait')} seconds={secondsLeft} after={translate('sec')} />
            <MarkedText text={translate('wifiGuide.broadcasting')} />
            <MarkedText text={translate('wifiGuide.beeps')} />
            <Button label={translate('Ready')} onPress={stopBroadcast} id="wifi.heard" />
          </>
        )}
        {!answer && !secondsLeft && (
          <>
            <Face />
            <p className={styles.text}>{translate('wifiGuide.noReaction')}</p>
            <Button label={translate('Try again')} onPress={() => broadcast.start()} id="wifi.again" />
            <Button
              kind="plain"
              label={translate('Setup manually')}
              onPress={() => void setUpManually()}
              id="wifi.manual"
            />
          </>
        )}
      </div>
    </PageFrame>
  );
});
