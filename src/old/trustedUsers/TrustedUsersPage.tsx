import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { TrustedUser } from '../../core/model/old/trustedUser';
import { OldSharing } from '../../core/sharing/old/oldSharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { showActions } from '../../ui/dialogs/showActions';
import { TextField } from '../../ui/fields/TextField';
import { EditorDialog } from '../../ui/frames/EditorDialog';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import styles from './trustedUsers.module.css';
import { UserList } from './userList';
import { UserRow } from './UserRow';
import { Users } from './Users';

const InviteUserPage = lazy(() => import('./InviteUserPage'));

/** The trusted users of an account in the old cabinet. Only they can be given access to something. */
export default observer(function TrustedUsersPage() {
  const { app, navigator } = useServices();
  const oldSharing = new OldSharing(app.oldCabinet);
  const list = useHolder(() => new UserList(app, (start) => oldSharing.trustedUsers(start)));
  const refresh = useRefresh(list);
  const invite = () => void navigator.push(InviteUserPage, {});
  const showUserActions = async (user: TrustedUser) => {
    const chosenAction = await showActions(navigator, {
      title: translate('User'),
      text: user.email,
      actions: [
        { id: 'trustedUsers.remove', label: translate('Remove'), isDestructive: true },
        { id: 'trustedUsers.alias', label: translate('Псевдоним') },
      ],
      cancelLabel: translate('Cancel'),
    });
    if (chosenAction === 'trustedUsers.remove') await list.change(user, null, () => oldSharing.remove(user.id));
    if (chosenAction !== 'trustedUsers.alias') return;
    const alias = await navigator.dialog(AliasDialog, { storedAlias: user.alias });
    if (alias !== undefined) await list.change(user, { alias }, () => oldSharing.rename(user.id, alias));
  };
  const addButton = (
    <Button kind="round" icon="plus" label={translate('Invite user')} onPress={invite} id="trustedUsers.add" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Trusted users')} action={addButton} />}>
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.page}>
          <Users
            list={list}
            title={translate('User list')}
            emptyState={
              <EmptyState icon="qci-friends" title={translate('Не добавлено ни одного доверенного пользователя')} />
            }
            renderUser={(user) => <UserRow key={user.id} user={user} onPress={() => void showUserActions(user)} />}
          />
          {list.users.length > 0 && <p className={styles.hint}>{translate('trustedUsers.accessHint')}</p>}
          <div className={styles.buttons}>
            <Button
              kind="plain"
              icon="plus"
              label={translate('Invite user')}
              onPress={invite}
              id="trustedUsers.invite"
            />
          </div>
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});

interface AliasDialogProps {
  storedAlias: string;
  close: (alias?: string) => void;
}

function AliasDialog({ storedAlias, close }: AliasDialogProps) {
  const [alias, setAlias] = useState(storedAlias);
  const title = translate('Псевдоним');
  return (
    <EditorDialog title={title} onCancel={() => close()} onSave={() => close(alias)}>
      <TextField
        placeholder={title}
        value={alias}
        onChange={setAlias}
        onEnter={() => close(alias)}
        enterKeyHint="done"
        autoComplete="off"
        autoFocus
        id="trustedUsers.alias.field"
      />
    </EditorDialog>
  );
}
