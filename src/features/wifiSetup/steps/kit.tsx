import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ControllerPicture } from '../../../controls/hardware/ControllerPicture';
import { translate } from '../../../core/texts/translate';
import type { PhoneWifi } from '../../../platform/wifi';
import { Button } from '../../../ui/basics/Button';
import { Spinner } from '../../../ui/basics/Spinner';
import { Icon } from '../../../ui/icons/Icon';
import styles from './steps.module.css';

const statusIcons = {
  ok: 'qelvo-icon-circle-check',
  warning: 'qelvo-icon-triangle-exclamation',
  failed: 'qelvo-icon-circle-xmark',
};

export interface CheckLineProps {
  status: keyof typeof statusIcons | 'waiting';
  title: string;
  titleId?: string;
  subtitle?: string;
  action?: { label: string; onPress: () => void };
  trailing?: ReactNode;
}

/** One check and its status. */
export function CheckLine({ status, title, titleId, subtitle, action, trailing }: CheckLineProps) {
  return (
    <div className={styles.check} data-status={status}>
      <span className={styles.mark}>
        {status === 'waiting' ? <Spinner size={22} /> : <Icon name={statusIcons[status]} size={22} />}
      </span>
      <div className={styles.words}>
        <p id={titleId}>{title}</p>
        {subtitle && <p className={styles.small}>{subtitle}</p>}
        {action && (
          <div className={styles.action}>
            <Button kind="text" {...action} />
          </div>
        )}
      </div>
      {trailing}
    </div>
  );
}

export const WifiSettingsButton = observer(function WifiSettingsButton({ wifi }: { wifi: PhoneWifi }) {
  return (
    <Button
      kind="plain"
      label={translate('Wi-Fi setup open Wi-Fi settings')}
      onPress={() => wifi.openSettings('wifi')}
      id="wifi.settings"
    />
  );
});

interface InstructionStepProps {
  text: string;
  button: string;
  onPress: () => void;
}

/** Tells the user what to do with the controller's "УСТ" button. */
export function InstructionStep({ text, button, onPress }: InstructionStepProps) {
  return (
    <div className={styles.body}>
      <p>{text}</p>
      <ControllerPicture line="4.0" />
      <Button label={button} onPress={onPress} id="wifi.continue" />
    </div>
  );
}

interface DoneStepProps {
  title: string;
  subtitle?: string;
  /** The network that the phone should return to. */
  home?: { ssid: string; wifi: PhoneWifi };
  onPress: () => void;
}

export const DoneStep = observer(function DoneStep({ title, subtitle, home, onPress }: DoneStepProps) {
  return (
    <div className={styles.body}>
      <CheckLine status="ok" title={title} subtitle={subtitle} />
      {home && (
        <>
          <p className={styles.small}>{translate('Wi-Fi setup return home', home.ssid)}</p>
          <WifiSettingsButton wifi={home.wifi} />
        </>
      )}
      <Button label={translate('Ready')} onPress={onPress} id="wifi.done" />
    </div>
  );
});
