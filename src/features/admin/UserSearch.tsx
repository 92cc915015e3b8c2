/*
 * Draws the search field, the found users and the end of the list from one AdminConsole, which
 * sends the requests and keeps the results. Submitting a text starts a new list, pulling down
 * repeats the search from its first page, and the footer asks for further pages. While the session
 * is signed in to an account, the view also names that account and offers the way back.
 */
import { observer } from 'mobx-react-lite';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { SearchField } from '../../ui/fields/SearchField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './admin.module.css';
import type { AdminConsole } from './adminConsole';
import { UserCard } from './UserCard';

/** Finds users by e-mail, name or the serial number of a controller. */
export const UserSearch = observer(function UserSearch({ adminConsole }: { adminConsole: AdminConsole }) {
  const { session } = useApp();
  const { users, isBusy, isLoading, isSearched, error } = adminConsole;
  const visitedEmail = session.state === 'signedIn' ? session.account?.email : undefined;
  // Hidden while the console is busy, when returnToConsole would do nothing.
  const leaveButton = visitedEmail !== undefined && !isBusy && (
    <Button kind="text" label="Выйти" onPress={() => void adminConsole.returnToConsole()} id="admin.return" />
  );
  // `isSearched` turns true when the first request starts, so the line reads 0 until the answer
  // comes. It counts the users loaded so far, not all matches.
  const bar = (
    <>
      <TitleBar title="Пользователи" action={leaveButton} />
      <p className={styles.subtitle}>{isSearched ? `Загружено: ${users.length}` : 'Поиск по Enter'}</p>
    </>
  );
  // After a failed page the retry uses loadMore rather than refresh, which would empty the list.
  // The page count grows only on success, so with 2 pages loaded it asks for page 3 again.
  return (
    <PageFrame bar={bar}>
      <PullToRefresh onRefresh={() => adminConsole.refresh()}>
        <div className={styles.search}>
          <SearchField
            placeholder="Почта, имя или серийный номер системы"
            onSubmit={(text) => void adminConsole.search(text)}
            id="admin.search"
          />
        </div>
        {visitedEmail && <p className={styles.note}>Открыт аккаунт: {visitedEmail}</p>}
        {error && (
          <div className={styles.error} role="alert">
            <p>{error}</p>
            <Button
              kind="pill"
              label="Повторить"
              isDisabled={isBusy || isLoading}
              onPress={() => void adminConsole.loadMore()}
            />
          </div>
        )}
        {users.length > 0 && (
          <Section look="card">
            {users.map((user) => (
              <UserCard key={user.id} user={user} adminConsole={adminConsole} />
            ))}
          </Section>
        )}
        <Footer adminConsole={adminConsole} />
      </PullToRefresh>
    </PageFrame>
  );
});

/** The end of the list: loads the next page when the user comes near, unless something has failed. */
const Footer = observer(function Footer({ adminConsole }: { adminConsole: AdminConsole }) {
  const { users, pageCount, hasMore, isSearched, isBusy, isLoading, error } = adminConsole;
  // Leaves out ReachedEnd after a failure; otherwise the end of the list could keep requesting the
  // page that fails. The retry button takes over.
  if (hasMore && error) return null;
  let text = '';
  if (isLoading || hasMore) text = 'Загрузка…';
  else if (!isSearched) text = 'Введите почту, имя или серийный номер и нажмите Enter';
  else if (users.length === 0 && !error) text = 'Никого не нашлось';
  // The key makes a new ReachedEnd after each loaded page, so it can report again even if a short
  // page leaves the end within reach.
  return (
    <div className={styles.footer} role="status">
      <ProgressLine isBusy={isLoading} />
      {text}
      {hasMore && !isBusy && <ReachedEnd key={pageCount} distance={300} onReach={() => void adminConsole.loadMore()} />}
    </div>
  );
});
