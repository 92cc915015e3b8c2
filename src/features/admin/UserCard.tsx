/*
 * Draws one found user as a row that unfolds into facts and actions. Which rows are unfolded and
 * which action is running is kept in the AdminConsole, so a new search folds the rows again and an
 * account being opened blocks the buttons of the other cards too. The actions call the console,
 * which reports failures through its own `error`; the card shows none.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Button as Pressable } from 'react-aria-components/Button';
import type { AdminUser } from '../../core/auth/admin';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { toPhoneTime } from '../../ui/dates/phoneTime';
import { timeText } from '../../ui/dates/timeText';
import { Icon } from '../../ui/icons/Icon';
import { useNavigator } from '../../ui/navigation/page';
import styles from './admin.module.css';
import type { AdminConsole } from './adminConsole';

interface UserCardProps {
  user: AdminUser;
  adminConsole: AdminConsole;
}

export const UserCard = observer(function UserCard({ user, adminConsole }: UserCardProps) {
  // The console's confirmEmail writes `isConfirmed` to the listed user itself, so it has to be
  // read from `user` during rendering for the icon to appear.
  const { id, email, name, isConfirmed, isPremium, lastActive, systemCount } = user;
  const isExpanded = adminConsole.expandedIds.has(id);
  // Drops what is missing: a user with a name, no Premium and no activity gets the name alone. The
  // date is checked before dateText, which would turn a missing one into a dash that passes the
  // filter.
  const facts = [name, isPremium && 'Premium', lastActive && dateText(lastActive)].filter(Boolean);
  return (
    <div className={styles.card}>
      <Pressable
        className={styles.head!}
        aria-expanded={isExpanded}
        isDisabled={adminConsole.isBusy}
        onPress={() => adminConsole.toggle(id)}
        data-testid={`admin.user.${id}`}
      >
        <span className={styles.words}>
          <span className={styles.email}>
            {email}
            {isConfirmed && <Icon name="qelvo-icon-circle-check" size={14} label="Почта подтверждена" />}
          </span>
          {facts.length > 0 && <span className={styles.facts}>{facts.join(' · ')}</span>}
        </span>
        <b>{systemCount}</b>
        <Icon name={isExpanded ? 'up' : 'down'} size={20} />
      </Pressable>
      {isExpanded && <Details user={user} adminConsole={adminConsole} />}
    </div>
  );
});

/** Actions that the console doesn't support yet. */
const unsupported = {
  password: 'Сменить пароль',
  push: 'Отправить пуш',
  ze2: 'Вернуть в ЛК2',
  delete: 'Удалить аккаунт',
};

const Details = observer(function Details({ user, adminConsole }: UserCardProps) {
  const { admin, session } = useApp();
  const navigator = useNavigator();
  const { id } = user;
  const enterAccount = async () => {
    // On failure the console has already stored the reason, so there is nothing to show here. On
    // success it leaves `enteringId` set, which keeps the buttons disabled while the home opens.
    if (!(await adminConsole.enter(user))) return;
    // In one batch, so that the home opens with its first tab.
    runInAction(() => {
      session.open();
      navigator.go('/main');
    });
  };
  // `isBusy` disables the buttons on all cards, while `enteringId` and `confirmingId` pick the one
  // that shows progress. A press on another confirm button during a confirmation is ignored by the
  // console.
  return (
    <div className={styles.details}>
      <dl>
        {factsOf(user).map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <div className={styles.chips}>
        {admin.canEnterAccounts && (
          <Button
            kind="pill"
            label="Войти"
            isBusy={adminConsole.enteringId === id}
            isDisabled={adminConsole.isBusy}
            onPress={() => void enterAccount()}
            id={`admin.enter.${id}`}
          />
        )}
        {!user.isConfirmed && (
          <Button
            kind="pill"
            label="Подтвердить почту"
            isBusy={adminConsole.confirmingId === id}
            isDisabled={adminConsole.isBusy}
            onPress={() => void adminConsole.confirmEmail(user)}
            id={`admin.confirm.${id}`}
          />
        )}
        {Object.entries(unsupported).map(([key, label]) => (
          <Button key={key} kind="pill" label={label} isDisabled id={`admin.user.${id}.${key}`} />
        ))}
      </div>
    </div>
  );
});

function factsOf(user: AdminUser): [label: string, value: string][] {
  const { created, lastActive, systemCount, isPremium, migration, comment } = user;
  // The order here is the order on the card. Labels must differ, because Details uses them as
  // React keys. A migration state that the table doesn't know is shown as it came.
  const facts: [string, string][] = [
    ['Создан', dateText(created)],
    ['Активность', dateText(lastActive)],
    ['Систем', String(systemCount)],
    ['Premium', isPremium ? 'Да' : 'Нет'],
    ['Из ЛК2', migrations[migration] ?? migration],
    ['Комментарий', comment],
  ];
  // Removes facts with an empty value, such as a missing comment. A count of 0 stays, being the
  // text '0' by now, and so does the dash of a missing date.
  return facts.filter(([, value]) => value);
}

const migrations: Record<string, string | undefined> = {
  started: 'переход не завершён',
  done: 'перешёл',
  rolled_back: 'возвращён в ЛК2',
};

/** By the phone's clock. The rest of the app shows the time zone of the user whose account is open. */
const dateText = (date: Date | undefined) => (date ? timeText('moment', toPhoneTime(date)) : '—');
