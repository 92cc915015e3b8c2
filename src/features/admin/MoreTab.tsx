import { observer } from 'mobx-react-lite';
import { showActions } from '../../ui/dialogs/showActions';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './admin.module.css';
import type { AdminConsole } from './adminConsole';

export const MoreTab = observer(function MoreTab({ console }: { console: AdminConsole }) {
  const navigator = useNavigator();
  const leave = async () => {
    const choice = await showActions(navigator, {
      title: 'Выйти из аккаунта админа',
      actions: [{ id: 'leave', label: 'Выйти', isDestructive: true }],
      cancel: 'Отмена',
    });
    if (choice) await console.signOut();
  };
  return (
    <PageFrame bar={<TitleBar title="Еще" />}>
      <ProgressLine isBusy={console.isLeaving} />
      {console.leaveError && (
        <p className={styles.error} role="alert">
          {console.leaveError}
        </p>
      )}
      <Section look="card">
        <Row
          title="Выйти из аккаунта админа"
          isDestructive
          isDisabled={console.isBusy}
          onPress={() => void leave()}
          hidesChevron
          id="admin.logout"
        />
      </Section>
    </PageFrame>
  );
});
