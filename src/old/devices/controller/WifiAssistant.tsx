import { observer } from 'mobx-react-lite';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import { useServices } from '../../../ui/services';
import styles from './WifiAssistant.module.css';

const NetworkEntryPage = lazy(() => import('../../../features/wifiSetup/old/NetworkEntryPage'));

/** Opens the assistant that connects a controller to Wi-Fi through the phone; hidden where the app can't do that. */
export const WifiAssistant = observer(function WifiAssistant({ system, text }: { system: SystemRecord; text: string }) {
  const { app, navigator } = useServices();
  if (!app.platform.wifi) return null;
  return (
    <div className={styles.assistant}>
      <p>{text}</p>
      <Button
        label={translate('system_connection_master')}
        onPress={() => void navigator.push(NetworkEntryPage, { system })}
        id="controller.assistant"
      />
    </div>
  );
});
