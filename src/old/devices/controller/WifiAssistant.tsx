import { observer } from 'mobx-react-lite';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import { useServices } from '../../../ui/services';
import styles from './WifiAssistant.module.css';

const NetworkEntryPage = lazy(() => import('../../../features/wifiSetup/old/NetworkEntryPage'));

interface WifiAssistantProps {
  system: SystemRecord;
  text: string;
  /** Gives the button the look of a card. */
  isCard?: boolean;
}

/** Opens the assistant that connects a controller to Wi-Fi through the phone; hidden where the app can't do that. */
export const WifiAssistant = observer(function WifiAssistant({ system, text, isCard }: WifiAssistantProps) {
  const { app, navigator } = useServices();
  if (!app.platform.wifi) return null;
  return (
    <div className={styles.assistant} data-card={isCard || undefined}>
      <p>{text}</p>
      <Button
        label={translate('system_connection_master')}
        onPress={() => void navigator.push(NetworkEntryPage, { system })}
        id="controller.assistant"
      />
    </div>
  );
});
