import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { serviceKey } from '../../core/catalog/binding/service';
import { softwareState } from '../../core/catalog/binding/software';
import { objectStatus } from '../../core/catalog/binding/status';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { ServiceAction } from '../../core/catalog/serviceActions';
import { hasFullAccess } from '../../core/model/fullAccess';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { decide } from '../../ui/decide/decide';
import { WideStep } from '../../ui/decide/DecisionPage';
import { Icon } from '../../ui/icons/Icon';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { ProgressCard } from '../../ui/states/ProgressCard';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { sendService } from '../service/sendService';
import { statusColour } from '../tones';
import styles from './software.module.css';
import { VersionsSection } from './VersionsSection';

/** Shows the software of a device, and lets the user install an update. */
export async function updateSoftware(
  navigator: AppNavigator,
  object: CloudObject,
  action: ServiceAction,
): Promise<void> {
  await decide<void>(navigator, (ask) =>
    ask({
      title: translate('Software update'),
      content: () => <InstallPanel object={object} action={action} />,
    }),
  );
}

interface InstallPanelProps {
  object: CloudObject;
  action: ServiceAction;
}

export const InstallPanel = observer(function InstallPanel({ object, action }: InstallPanelProps) {
  const { isBusy, message, install } = useInstallation(object, action);
  const isOffered = typeof softwareState(object.ownJson) === 'object';
  return (
    <WideStep>
      <div className={styles.panel}>
        <Section look="card">
          <div className={styles.head}>
            <Icon name="assets/icons/update_app.svg" size={32} />
            <div>
              <h2>{translate(isOffered ? 'software.updateAvailable' : 'Software update')}</h2>
              <p>{object.name}</p>
            </div>
          </div>
        </Section>
        <VersionsSection object={object} />
        <Preparation object={object} />
        <div className={styles.warning}>
          <p>{translate('software.restartWarning')}</p>
          {action.description && <p>{action.description}</p>}
          <p>{translate('Firmware update power warning')}</p>
        </div>
        <div className={styles.action}>
          {isBusy ? (
            <ProgressCard
              title={translate('software.installProgress')}
              status={translate('software.installProgressText')}
              id="firmware.progress"
            />
          ) : (
            <Button label={translate('software.install')} onPress={() => void install()} id="firmware.update" />
          )}
          {message && (
            <p className={styles.error} role="alert">
              {message}
            </p>
          )}
        </div>
      </div>
    </WideStep>
  );
});

/** Starts the update, and says why it can't start or has failed. */
function useInstallation(object: CloudObject, action: ServiceAction) {
  const { settings } = useApp();
  const [isDebugging] = useState(() => settings.current.debugEnabled);
  const [isRefused, setRefused] = useState(false);
  const { isBusy: isSending, error, run, forget } = useTaskRunner(commandFailureText, translate('Software update'));

  const isRunning = object.isPathPending(serviceKey(action));
  useEffect(() => {
    // The update runs after all: only the answer was lost.
    if (error && isRunning) forget();
  });
  const isBusy = isSending || isRunning;
  const whyNot = isBusy ? translate('software.installBlockedBusy') : obstacleTo(object, action, isDebugging);
  const install = async () => {
    setRefused(!!whyNot);
    forget();
    if (!whyNot) await run(() => sendService(object, action));
  };
  // `Preparation` already says if there is no data about an update.
  const reason = isRefused && whyNot !== translate('software.noUpdateData') ? whyNot : undefined;
  return { isBusy, message: (!isBusy && error) || reason, install };
}

/** Why the update can't be installed. With debugging on, it needn't be offered. */
function obstacleTo(object: CloudObject, { id }: ServiceAction, isDebugging: boolean): string | undefined {
  if (!hasFullAccess(object.ownJson)) return translate('software.installBlockedAccess');
  if (isDebugging || id === 'update-system') return undefined;
  const state = softwareState(object.ownJson);
  if (state === 'actual') return translate('software.installBlockedActual');
  return state ? undefined : translate('software.noUpdateData');
}

const Preparation = observer(function Preparation({ object }: { object: CloudObject }) {
  const { theme } = useApp();
  const state = softwareState(object.ownJson);
  const status = objectStatus(object);
  const hasStatus = status.code !== undefined;
  if (!hasStatus && typeof state === 'object') return null;
  const isLost = status.name === 'noConnection';
  const connectedState = [...(catalogIfLoaded()?.states.values() ?? [])].find(({ name }) => name === 'connected');
  const colour = !isLost && connectedState ? statusColour(connectedState, 'page', theme.isDark) : undefined;
  return (
    <Section title={translate('software.preparation')} look="card">
      {hasStatus && (
        <Row
          title={translate('software.deviceConnection')}
          value={<span style={{ color: colour }}>{translate(isLost ? 'No connection' : 'Connected')}</span>}
        />
      )}
      {state === 'actual' && <Row title={translate('software.installedActual')} />}
      {!state && <Row title={translate('software.noUpdateData')} />}
    </Section>
  );
});
