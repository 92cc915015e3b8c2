/*
 * Lets the administrator sign out: the row asks for confirmation and then hands over to the shared
 * AdminConsole, whose fields bring back the progress and the reason for a failure.
 */
import { observer } from 'mobx-react-lite';
import { Spinner } from '../../ui/basics/Spinner';
import { showActions } from '../../ui/dialogs/showActions';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import styles from './admin.module.css';
import type { AdminConsole } from './adminConsole';

export const MoreTab = observer(function MoreTab({ adminConsole }: { adminConsole: AdminConsole }) {
  const navigator = useNavigator();
  const signOut = async () => {
    const choice = await showActions(navigator, {
      title: 'Выйти из аккаунта админа',
      actions: [{ id: 'leave', label: 'Выйти', isDestructive: true }],
      cancelLabel: 'Отмена',
    });
    // Without a choice the session stays as it is. Failures need no handling here, as the
    // console's signOut catches them and fills `leaveError`.
    if (choice) await adminConsole.signOut();
  };
  // The row is also disabled while an account is being opened, since signOut would then return
  // without doing anything.
  return (
    <PageFrame bar={<TitleBar title="Еще" />}>
      {adminConsole.leaveError && (
        <p className={styles.error} role="alert">
          {adminConsole.leaveError}
        </p>
      )}
      <Section look="card">
        <Row
          title="Выйти из аккаунта админа"
          isDestructive
          isDisabled={adminConsole.isBusy}
          trailing={adminConsole.isLeaving && <Spinner />}
          onPress={() => void signOut()}
          hidesChevron
          height={1.2}
          id="admin.logout"
        />
      </Section>
    </PageFrame>
  );
});
