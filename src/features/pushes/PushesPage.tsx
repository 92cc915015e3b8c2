import { observer } from 'mobx-react-lite';
import { copyAndTell } from '../../controls/copyAndTell';
import { translate } from '../../core/texts/translate';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { lazy } from '../../ui/navigation/lazy';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './pushes.module.css';

const PushHistoryPage = lazy(() => import('./PushHistoryPage'));

/** Shows the phone's id at the push service, and opens the push history. */
export default observer(function PushesPage() {
  const { app, navigator } = useServices();
  const { id } = app.pushes;
  return (
    <PageFrame bar={<TitleBar title={translate('Notifications_more')} />}>
      <div className={styles.page}>
        <Section look="card">
          <Row
            title="Firebase id"
            description={<span className={styles.id}>{id ?? '—'}</span>}
            leading="assets/icons/push.svg"
            trailing={id && <Icon name="assets/icons/copy.svg" />}
            hidesChevron
            onPress={id ? () => void copyAndTell(app, id) : undefined}
            id="pushes.id"
          />
          <Row
            title={translate('Push history')}
            leading="assets/icons/push.svg"
            onPress={() => void navigator.push(PushHistoryPage, {})}
            id="pushes.history"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
