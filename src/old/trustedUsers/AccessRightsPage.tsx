import { observer } from 'mobx-react-lite';
import { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { type AccessTarget, isOwnTarget, type TrustedUser } from '../../core/model/old/trustedUser';
import { OldSharing } from '../../core/sharing/old/oldSharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { showActions } from '../../ui/dialogs/showActions';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { SwipeRow } from '../../ui/lists/SwipeRow';
import { useRefresh } from '../../ui/lists/useRefresh';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { pickProjectObjects } from './pickProjectObjects';
import { pickTrustedUsers } from './pickTrustedUsers';
import { ReceivedAccess } from './ReceivedAccess';
import styles from './trustedUsers.module.css';
import { UserList } from './userList';
import { UserRow } from './UserRow';
import { Users } from './Users';

/** Asks how to change a user's access. Resolves to "access.read", "access.full" or "access.remove". */
function pickAccessAction(navigator: AppNavigator, user: TrustedUser, hasLevels: boolean): Promise<string | undefined> {
  const levels = [
    { id: 'access.read', label: translate('Read access') },
    { id: 'access.full', label: translate('Full access') },
  ];
  return showActions(navigator, {
    title: translate('Change access level?'),
    text: user.email,
    actions: [...(hasLevels ? levels : []), { id: 'access.remove', label: translate('Remove'), isDestructive: true }],
    cancelLabel: translate('Cancel'),
  });
}

interface AccessRightsPageProps {
  target: AccessTarget;
  close: () => void;
}

/** The users with access to an object or project; for one of another user, the user's own access. */
export default function AccessRightsPage({ target, close }: AccessRightsPageProps) {
  return isOwnTarget(target) ? <GivenAccess target={target} /> : <ReceivedAccess target={target} onRefused={close} />;
}

interface RemovableUserRowProps {
  user: TrustedUser;
  onPress: () => void;
  onRemove: () => void;
}

function RemovableUserRow({ user, onPress, onRemove }: RemovableUserRowProps) {
  const removal = {
    label: translate('Remove'),
    icon: 'qelvo-icon-trash-can',
    isDestructive: true,
    onPress: onRemove,
    id: `access.${user.id}.remove`,
  };
  return (
    <SwipeRow actions={[removal]}>
      <UserRow user={user} onPress={onPress} />
    </SwipeRow>
  );
}

const GivenAccess = observer(function GivenAccess({ target }: { target: AccessTarget }) {
  const { app, navigator } = useServices();
  const oldSharing = new OldSharing(app.oldCabinet);
  const isProject = !(target instanceof ObjectRecord);
  const list = useHolder(() => new UserList(app, (start) => oldSharing.usersOf(target, start)));
  const refresh = useRefresh(list);

  const remove = (user: TrustedUser) => list.change(user, null, () => oldSharing.revoke(user.id, target));
  const changeAccess = async (user: TrustedUser) => {
    // All users of a project have the same rights.
    const chosenAction = await pickAccessAction(navigator, user, !isProject);
    if (chosenAction === 'access.remove') await remove(user);
    if (chosenAction === 'access.read')
      await list.change(user, { security: 'r' }, () => oldSharing.grant([user.id], target, 'read'));
    if (chosenAction === 'access.full')
      await list.change(user, { security: 'x' }, () => oldSharing.grant([user.id], target, 'full'));
  };
  const addUsers = async () => {
    const page = navigator.top;
    // Users who already have access keep their level.
    const userIds = new Set(list.users.map(({ id }) => id));
    const newIds = (users: readonly TrustedUser[]) => users.map(({ id }) => id).filter((id) => !userIds.has(id));
    const saveUsers = (users: readonly TrustedUser[]) =>
      list.requests.run(() => oldSharing.grant(newIds(users), target));
    const newUserIds = newIds(await pickTrustedUsers(navigator, saveUsers));
    // Also after a failure: the cloud may have granted the access.
    void list.refresh();
    const objects = newUserIds.length && isProject ? target.objects.filter(isOwnTarget) : [];
    // If the response arrives after the user has left this page, the next question would only disturb.
    if (objects.length && page?.phase !== 'leaving')
      await pickProjectObjects(navigator, {
        objects,
        save: (ticked) => list.requests.run(() => oldSharing.grantObjects(newUserIds, ticked)),
      });
  };

  const action = (
    <Button
      kind="text"
      label={translate('Add')}
      isDisabled={!list.isLoaded}
      onPress={() => void addUsers()}
      id="access.add"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Access')} action={action} />}>
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.page}>
          <p className={styles.hint}>
            {translate('Это оборудование принадлежит вам. Вы разрешили доступ к нему следующим пользователям:')}
          </p>
          <Users
            list={list}
            title={translate('Users')}
            emptyState={
              <Section title={translate('Users')} look="card">
                <Row title={translate('trustedUsers.nobody')} />
              </Section>
            }
            renderUser={(user) => (
              <RemovableUserRow
                key={user.id}
                user={user}
                onPress={() => void changeAccess(user)}
                onRemove={() => void remove(user)}
              />
            )}
          />
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});
