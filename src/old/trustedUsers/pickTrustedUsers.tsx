import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { TrustedUser } from '../../core/model/trustedUser';
import { OldSharing } from '../../core/sharing/oldSharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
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

type Save = (chosen: readonly TrustedUser[]) => Promise<void>;

/** Lets the user choose trusted users. Resolves with those that were saved, even if the user has left the page. */
export async function pickTrustedUsers(navigator: AppNavigator, save: Save): Promise<readonly TrustedUser[]> {
  let saved: Promise<readonly TrustedUser[]> = Promise.resolve([]);
  await navigator.push(UserPicker, {
    save: (chosen) => {
      const saving = save(chosen);
      saved = saving.then(
        () => chosen,
        () => [],
      );
      return saving;
    },
  });
  return saved;
}

interface UserPickerProps {
  save: Save;
  close: () => void;
}

const UserPicker = observer(function UserPicker({ save, close }: UserPickerProps) {
  const { app, navigator } = useServices();
  const oldSharing = new OldSharing(app.oldCabinet);
  const [chosen, setChosen] = useState<readonly TrustedUser[]>([]);
  const list = useHolder(() => new UserList(app.notices, (start) => oldSharing.trustedUsers(start)));
  const isChosen = ({ id }: TrustedUser) => chosen.some((user) => user.id === id);
  const press = (user: TrustedUser) =>
    setChosen(isChosen(user) ? chosen.filter(({ id }) => id !== user.id) : [...chosen, user]);
  // Some users may have been removed there.
  const showAll = async () => {
    await navigator.push(TrustedUsersPage, {});
    setChosen([]);
    await list.refresh();
  };
  const finish = async () => {
    await save(chosen);
    close();
  };
  return (
    <ChoicePage title={translate('Access')} save={finish}>
      <div className={styles.page}>
        <Users
          list={list}
          row={(user) => <UserRow key={user.id} user={user} isChosen={isChosen(user)} onPress={() => press(user)} />}
        />
        <div className={styles.source}>
          <p>{translate('Данный список доверенных пользователей формируется в разделе ')}</p>
          <Button
            kind="text"
            label={translate('«еще — доверенные пользователи»')}
            onPress={() => void showAll()}
            id="trustedUsers.all"
          />
        </div>
      </div>
    </ChoicePage>
  );
});
