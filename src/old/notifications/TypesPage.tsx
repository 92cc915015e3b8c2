import { observer } from 'mobx-react-lite';
import { showRecord } from '../../controls/old/showRecord';
import { showRefusal } from '../../core/api/showRefusal';
import { isKind, notificationType } from '../../core/model/old/kinds';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import type { SystemRecord } from '../../core/model/old/records/systems';
import { translate } from '../../core/texts/translate';
import { TitleBar } from '../../ui/frames/TitleBar';
import { lazy } from '../../ui/navigation/lazy';
import { useIsShown } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './notifications.module.css';

const PushSettingsPage = lazy(() => import('./PushSettingsPage'));
const MailPage = lazy(() => import('./MailPage'));
const PhonesOfSystem = lazy(() => import('../devices/phones/PhonesOfSystem'));

const programmeGroup = 10;

/** Lets the user choose how to be notified about some controllers. */
export default observer(function TypesPage({ systems }: { systems: readonly SystemRecord[] }) {
  const { app, navigator } = useServices();
  const { oldCabinet, notices } = app;
  const [system, ...otherSystems] = systems;
  const isShown = useIsShown();

  /** Opens the controller's own programme that calls people and sends text messages. */
  const openPhones = async ({ id, systemId = id }: SystemRecord) => {
    try {
      const filter = { local_id_object_group: programmeGroup, object_type: notificationType, id_system: systemId };
      const items = await oldCabinet.legacyListItems('objects/list', { start: 0, amount: 10, filter });
      if (!isShown()) return;
      const programmes = items.map((json) => parseObjectRecord(json));
      const programme = programmes.find((record) => isKind(record, 'notification'));
      if (programme) void showRecord(navigator, programme, PhonesOfSystem, translate('SMS and phone calls'));
      else notices.show({ title: translate('notifications.noPhones'), tone: 'neutral' });
    } catch (failure) {
      showRefusal(notices, failure);
    }
  };
  return (
    <PageFrame bar={<TitleBar title={translate('Settings')} />}>
      <div className={styles.page}>
        <Section title={translate('Notification type')} look="card">
          {system && !otherSystems.length && (
            <Row
              title={translate('SMS and phone calls')}
              onPress={() => openPhones(system)}
              id="notifications.types.phones"
            />
          )}
          <Row
            title={translate('Push notifications')}
            onPress={() => void navigator.push(PushSettingsPage, { systems })}
            id="notifications.types.pushes"
          />
          <Row
            title={translate('Email notifications')}
            onPress={() => void navigator.push(MailPage, { systems })}
            id="notifications.types.mail"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
