import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { TrustedUser } from '../../core/model/old/trustedUser';
import { PageEnd } from '../../ui/lists/PageEnd';
import { Section } from '../../ui/rows/Section';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import type { UserList } from './userList';

interface UsersProps {
  list: UserList;
  title?: string;
  /** Shown if the list is empty. */
  emptyState?: ReactNode;
  renderUser: (user: TrustedUser) => ReactNode;
}

/** A list of users with its loading state. It loads the next page before the user reaches the end. */
export const Users = observer(function Users({ list, title, emptyState, renderUser }: UsersProps) {
  const { users, isLoaded, isLoading, hasMore, failure } = list;
  return (
    <>
      {users.length > 0 && (
        <Section title={title} look="card">
          {users.map(renderUser)}
        </Section>
      )}
      {isLoading && (isLoaded ? <ProgressLine isBusy /> : <Skeleton kind="settings" rows={3} />)}
      {isLoaded && !isLoading && !failure && !users.length && !hasMore && emptyState}
      <PageEnd list={list} distance={240} retryId="trustedUsers.retry" />
    </>
  );
});
