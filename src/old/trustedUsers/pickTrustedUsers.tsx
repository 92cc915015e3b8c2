import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Button } from 'react-aria-components/Button';
import type { TrustedUser } from '../../core/model/old/trustedUser';
import { OldSharing } from '../../core/sharing/old/oldSharing';
import { translate } from '../../core/texts/translate';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { useServices } from '../../ui/services';
import { ChoicePage } from './ChoicePage';
import styles from './trustedUsers.module.css';
import { UserList } from './userList';
import { UserRow } from './UserRow';
import { Users } from './Users';

const TrustedUsersPage = lazy(() => import('./TrustedUsersPage'));

/** Enough for all trusted users of nearly every account. */
const usersPerRequest = 1000;

type SaveUsers = (chosen: readonly TrustedUser[]) => Promise<void>;

/** Lets the user choose trusted users. Resolves with those that were saved, even if the user has left the page. */
export async function pickTrustedUsers(navigator: AppNavigator, save: SaveUsers): Promise<readonly TrustedUser[]> {
  let savedUsers: Promise<readonly TrustedUser[]> = Promise.resolve([]);
  await navigator.push(UserPicker, {
    save: (chosen) => {
      const saving = save(chosen);
      savedUsers = saving.then(
        () => chosen,
        () => [],
      );
      return saving;
    },
  });
  return savedUsers;
}

interface UserPickerProps {
  save: SaveUsers;
  close: () => void;
}

const UserPicker = observer(function UserPicker({ save, close }: UserPickerProps) {
  const { app, navigator } = useServices();
  const oldSharing = new OldSharing(app.oldCabinet);
  const [chosenUsers, setChosenUsers] = useState<readonly TrustedUser[]>([]);
  const list = useHolder(() => new UserList(app, (start) => oldSharing.trustedUsers(start, usersPerRequest)));
  const isChosen = ({ id }: TrustedUser) => chosenUsers.some((user) => user.id === id);
  const toggle = (user: TrustedUser) =>
    setChosenUsers(isChosen(user) ? chosenUsers.filter(({ id }) => id !== user.id) : [...chosenUsers, user]);
  // Some users may have been removed there.
  const openTrustedUsers = async () => {
    await navigator.push(TrustedUsersPage, {});
    setChosenUsers([]);
    await list.refresh();
  };
  const saveChoice = async () => {
    await save(chosenUsers);
    close();
  };
  return (
    <ChoicePage title={translate('Access')} save={saveChoice}>
      <Users
        list={list}
        renderUser={(user) => (
          <UserRow key={user.id} user={user} isChosen={isChosen(user)} onPress={() => toggle(user)} />
        )}
      />
      <p className={styles.source}>
        {translate('Данный список доверенных пользователей формируется в разделе ')}{' '}
        <Button className={styles.link!} onPress={() => void openTrustedUsers()} data-testid="trustedUsers.all">
          {translate('«еще — доверенные пользователи»')}
        </Button>
      </p>
    </ChoicePage>
  );
});
