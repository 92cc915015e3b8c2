import { observer } from 'mobx-react-lite';
import { showFailure } from '../../../controls/showFailure';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import type { Hub } from '../../../core/hub';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import type { Page, PageStart } from '../../../core/lists/pagedList';
import { QueriedList } from '../../../core/lists/queriedList';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { SearchField } from '../../../ui/fields/SearchField';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageEnd } from '../../../ui/lists/PageEnd';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { useRefresh } from '../../../ui/lists/useRefresh';
import { useHolder } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { EmptyState } from '../../../ui/states/EmptyState';
import { Skeleton } from '../../../ui/states/Skeleton';
import styles from '../admin.module.css';

const pageSize = 40;

interface User {
  id: number;
  /** The user's e-mail, or the id of a user without one. */
  name: string;
}

class UserList extends QueriedList<{ text: string }, User> {
  constructor(private readonly oldCabinet: OldCabinetClient) {
    super({ text: '' });
  }

  /** Loads only what is missing: the visit of a user may have interrupted a load. */
  override open(): void {
    if (!this.isAtRest) void this.retry();
  }

  protected async fetch({ count: start }: PageStart): Promise<Page<User>> {
    const items = await this.oldCabinet.legacyListItems('qelvo4_users/list', {
      start,
      amount: pageSize,
      search: this.query.text || undefined,
    });
    const users = items.map(readUser).filter((user) => user !== undefined);
    return { items: users, hasMore: items.length > 0 };
  }
}

function readUser(json: JsonMap): User | undefined {
  const id = readJsonPath(['id_user'], json, 'integer');
  return id === undefined ? undefined : { id, name: readJsonPath(['email'], json, 'text') || String(id) };
}

/** The users found last in each sign-in. They are listed again after the visit of one. */
const userLists = new WeakMap<Hub, UserList>();

function userListOf(hub: Hub, oldCabinet: OldCabinetClient): UserList {
  const list = userLists.get(hub) ?? new UserList(oldCabinet);
  userLists.set(hub, list);
  return list;
}

/** Lists the old cabinet's users. The administrator can use the app as one of them. */
export default observer(function OldAdminTab() {
  const { admin } = useApp();
  const { visitedUser } = admin;
  if (visitedUser === undefined) return <Users />;
  return (
    <PageFrame bar={<TitleBar title="Admin" leading={null} />}>
      <div className={styles.visit}>
        <p>User: {visitedUser}</p>
        <Button
          kind="round"
          icon="qci-logout"
          label={translate('admin.leave')}
          onPress={() => admin.useOwnToken()}
          id="admin.leave"
        />
      </div>
    </PageFrame>
  );
});

const Users = observer(function Users() {
  const { app, hub } = useServices();
  const { admin, notices } = app;
  const list = useHolder(() => userListOf(hub, app.oldCabinet));
  const refresh = useRefresh(list);
  const { items, failure, hasMore, isLoaded, query } = list;
  const visit = ({ id, name }: User) =>
    admin.useUserToken(id, name).catch((reason: unknown) => showFailure(notices, reason));
  return (
    <PageFrame bar={<TitleBar title="Admin" leading={null} />}>
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.search}>
          <SearchField
            initialText={query.text}
            onSubmit={(text) => void list.setQuery({ text: text.trim() })}
            id="admin.search"
          />
        </div>
        {items.length > 0 && (
          <Section look="card">
            {items.map((user) => (
              <Row
                key={user.id}
                leading="qci-profile"
                title={user.name}
                onPress={() => visit(user)}
                id={`admin.user.${user.id}`}
              />
            ))}
          </Section>
        )}
        {!failure && !isLoaded && <Skeleton kind="list" />}
        {isLoaded && !hasMore && !items.length && <EmptyState icon="search" title={translate('lists.empty')} />}
        <PageEnd list={list} />
      </PullToRefresh>
    </PageFrame>
  );
});
