/*
 * Draws a list of users from the state that the list itself reports. Rows stay visible while more
 * are loading or after a failure, and the loading sign, the retry and the marker for the next rows
 * follow below them. The marker is left out while the list is busy or has failed, so scrolling
 * alone doesn't repeat a failed request.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { TrustedUser } from '../../core/model/trustedUser';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import type { UserList } from './userList';

interface UsersProps {
  list: UserList;
  title?: string;
  /** Stands there when there is nobody. */
  empty?: ReactNode;
  row: (user: TrustedUser) => ReactNode;
}

/** The rows of a list of users, how its loading goes, and the next ones before the user reaches the end. */
export const Users = observer(function Users({ list, title, empty, row }: UsersProps) {
  const { access } = useApp();
  // The marker is keyed by `items.length`, not by `users`, so newly loaded items mount a fresh
  // marker even if they add no visible user.
  const { users, isLoaded, isLoading, isLoadingMore, hasMore, failure } = list;
  const isBusy = isLoading || isLoadingMore;
  return (
    <>
      {users.length > 0 && (
        <Section title={title} look="card">
          {users.map(row)}
        </Section>
      )}
      {isBusy && (isLoaded ? <ProgressLine isBusy /> : <Skeleton kind="settings" rows={3} />)}
      {!!failure && (
        <EmptyState
          icon="alert"
          title={access.failureText(failure)}
          action={{ label: translate('Retry'), onPress: () => void list.retry(), id: 'trustedUsers.retry' }}
        />
      )}
      {isLoaded && !failure && !users.length && !hasMore && empty}
      {hasMore && !failure && !isBusy && (
        <ReachedEnd key={list.items.length} distance={240} onReach={() => void list.loadMore()} />
      )}
    </>
  );
});
