import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { CopyButton } from '../../controls/RowGroups';
import { showRefusal } from '../../core/api/showRefusal';
import { logLine } from '../../core/log/logLine';
import type { SystemRecord } from '../../core/model/old/records/systems';
import { translate } from '../../core/texts/translate';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import { About } from './About';
import styles from './notifications.module.css';
import { type PushKind, PushSettings, pushKinds } from './pushSettings';

const titles = {
  alarm_events: 'Alarm push',
  normal_events: 'Normal push',
  security_state: 'Security push',
  system_events: 'System messages push',
  low_batt_events: 'Low battery push',
} as const;

/** The settings of pushes to this phone, which apply to all controllers. */
export default observer(function PushSettingsPage({ systems }: { systems: readonly SystemRecord[] }) {
  const { app } = useServices();
  const { pushes, oldCabinet, notices, access, foreground } = app;
  const settings = useHolder(() => new PushSettings(oldCabinet, () => pushes.id));
  const { storedFlags, flags } = settings;
  const phoneId = pushes.id;
  useEffect(() => {
    if (!phoneId) return;
    void settings.load();
    pushes.askPermission().catch((failure: unknown) => logLine(`Push permission not asked for: ${failure}`));
  }, [settings, phoneId, pushes]);

  const refresh = async () => {
    await settings.load();
    if (storedFlags.state === 'failed') showRefusal(notices, storedFlags.error);
  };
  const change = async (kind: PushKind, isOn: boolean) => {
    // The change is sent even if the app goes to the background while an earlier one is in flight.
    const endWork = foreground.keepActive();
    await settings.set(kind, isOn).catch((failure: unknown) => showRefusal(notices, failure));
    endWork();
  };
  let content;
  if (!phoneId) content = <EmptyState icon="qci-notifications" title={translate('Push service not inited yet.')} />;
  else if (!storedFlags.value && storedFlags.state === 'failed')
    content = (
      <EmptyState icon="alert" title={access.failureText(storedFlags.error)} onRetry={() => void settings.load()} />
    );
  else if (!storedFlags.value) content = <Skeleton kind="settings" />;
  else
    content = (
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.page}>
          <About
            icon="qci-notifications"
            title={[translate('Push notifications'), pushes.isAllowed && translate('enabled-s')]
              .filter(Boolean)
              .join(' ')}
            text={translate('notifications.allowPushes')}
            systemsCaption={translate('notifications.pushesFor')}
            systems={systems}
          />
          <Section title={translate('Push notifications')} look="card">
            {pushKinds.map((kind) => (
              <SwitchRow
                key={kind}
                title={translate(titles[kind])}
                bound={{
                  value: flags[kind],
                  isBusy: false,
                  isEnabled: flags[kind] !== undefined,
                  whyNot: translate('No data'),
                  set: (isOn) => void change(kind, isOn),
                }}
                id={`pushes.${kind}`}
              />
            ))}
          </Section>
          <p className={styles.phone}>
            <span>{`Push id: ${phoneId}`}</span>
            <CopyButton text={phoneId} done={translate('Tocken copied')} id="pushes.copy" />
          </p>
        </div>
      </PullToRefresh>
    );
  return <PageFrame bar={<TitleBar title={translate('Push notifications')} />}>{content}</PageFrame>;
});
