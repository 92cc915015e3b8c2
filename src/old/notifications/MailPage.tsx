import { observer } from 'mobx-react-lite';
import { ConnectionAlerts } from '../../controls/old/ConnectionAlerts';
import { showRefusal } from '../../core/api/showRefusal';
import { bind } from '../../core/bound';
import { readJsonPath } from '../../core/json/read';
import { Loading } from '../../core/loading';
import type { SystemRecord } from '../../core/model/old/records/systems';
import { holderOf } from '../../core/objects/old/objectHolder';
import { changeAlerts } from '../../core/objects/old/systemAlerts';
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

/** The settings of e-mail notifications. Each switch applies to all of the controllers. */
export default observer(function MailPage({ systems }: { systems: readonly SystemRecord[] }) {
  const { app, hub } = useServices();
  const { holders, initialLoad } = useHolder(() => {
    const holders = systems.map((system) => holderOf(hub.objects, system));
    const initialLoad = new Loading(() => Promise.all(holders.map((holder) => holder.reload())));
    return { holders, initialLoad, open: () => void initialLoad.load(), close: () => initialLoad.close() };
  });
  const mailSwitch = bind(
    () => holders.every(({ record }) => readJsonPath(['alert_to_mail'], record.json, 'flag')),
    (isOn) => void changeAlerts(app.oldCabinet, holders, 'alert_to_mail', () => (isOn ? 1 : 0)),
  );
  const refresh = async () => {
    await initialLoad.load();
    if (initialLoad.state === 'failed') showRefusal(app.notices, initialLoad.error);
  };
  let content;
  if (!initialLoad.value && initialLoad.state === 'failed')
    content = (
      <EmptyState
        icon="alert"
        title={app.access.failureText(initialLoad.error)}
        onRetry={() => void initialLoad.load()}
      />
    );
  else if (!initialLoad.value) content = <Skeleton kind="settings" />;
  else
    content = (
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.page}>
          <About
            icon="assets/icons/email_notifications.svg"
            title={`${translate('Отправка на email:')} ${app.session.account?.email ?? ''}`}
            systemsCaption={translate('notifications.mailsFor')}
            systems={holders}
          />
          <Section look="card">
            <SwitchRow title={translate('Email notifications')} bound={mailSwitch} id="alerts.mail" />
          </Section>
          <Section title={translate('System connection')} look="card">
            <ConnectionAlerts systems={holders} medium="mail" />
          </Section>
        </div>
      </PullToRefresh>
    );
  return <PageFrame bar={<TitleBar title={translate('Email notifications')} />}>{content}</PageFrame>;
});
