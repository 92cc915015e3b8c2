import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { freeSlot, phoneUsersOf, removePhoneUser } from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import LinkedObjectsPage from '../parts/LinkedObjectsPage';

const NewPhoneUserPage = lazy(() => import('./NewPhoneUserPage'));
const PhoneUserPage = lazy(() => import('./PhoneUserPage'));

/** The phone users of a controller: the people whom it calls and texts. */
export default observer(function PhoneUsersPage({ holder }: HolderProps) {
  const navigator = useNavigator();
  const isFull = freeSlot(holder) === undefined;
  return (
    <LinkedObjectsPage
      title={translate('User list')}
      items={() => phoneUsersOf(holder)}
      onAdd={isFull ? undefined : () => void navigator.push(NewPhoneUserPage, { holder })}
      onPress={({ id, name }) => void navigator.push(PhoneUserPage, { holder, slot: id }, { title: name })}
      onRemove={(user) => removePhoneUser(holder, user)}
      noun={translate('phones.user')}
      refresh={() => holder.reloadForUser()}
    />
  );
});
