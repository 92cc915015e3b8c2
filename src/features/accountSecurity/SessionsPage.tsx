import { observer } from 'mobx-react-lite';
import { failureText } from '../../core/api/errorTexts';
import { SessionList, type AccountSession } from '../../core/auth/sessionList';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { askWhether } from '../../ui/decide/askWhether';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useDoubleTapGuard, useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { RetryButton } from '../../ui/states/RetryButton';
import { useFailureNotice } from '../../ui/useFailureNotice';
import { finishSignOut } from './finishSignOut';
import { SessionCard } from './SessionCard';
import styles from './sessions.module.css';

/** Lists the devices on which the account is signed in, and ends their sessions. */
export default observer(function SessionsPage() {
  const app = useApp();
  const navigator = useNavigator();
  const sessionList = useHolder(() => new SessionList(app.newCabinet, app.access));

  useFailureNotice(
    () => sessionList.isEnding,
    () =>
      sessionList.endFailure ? `${catalogText('app.sessionEnd')}: ${failureText(sessionList.endFailure)}` : undefined,
  );

  const endSession = async (session: AccountSession) => {
    if (!session.isCurrent) return void sessionList.end(session);
    const title = catalogText('app.sessionEnd');
    const subtitle = translate('Sign in again to continue.');
    const isSure = await askWhether(navigator, { title, subtitle, label: title, kind: 'main', id: 'sessions' });
    const { token } = app.access;
    if (isSure && (await sessionList.end(session))) await finishSignOut(app, token);
  };
  const endOtherSessions = async () => {
    const isSure = await askWhether(navigator, {
      title: catalogText('app.sessionsEndOthersTitle'),
      subtitle: catalogText('app.sessionsEndOthersDescription'),
      label: catalogText('app.sessionsEndOthers'),
      kind: 'danger',
      id: 'sessions',
    });
    if (isSure) await sessionList.end();
  };

  return (
    <PageFrame bar={<TitleBar title={catalogText('app.sessionsTitle')} />}>
      <PullToRefresh onRefresh={() => sessionList.reload()}>
        <div className={styles.page}>
          <p className={styles.note}>{catalogText('app.sessionsDescription')}</p>
          {sessionList.isValid ? (
            <Sessions
              list={sessionList}
              onEnd={(session) => void endSession(session)}
              onEndOthers={() => void endOtherSessions()}
            />
          ) : (
            <p>{translate('Sign in again to continue.')}</p>
          )}
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});

interface SessionsProps {
  list: SessionList;
  onEnd: (session: AccountSession) => void;
  onEndOthers: () => void;
}

const Sessions = observer(function Sessions({ list, onEnd, onEndOthers }: SessionsProps) {
  const { loading, sessions, isEnding, canEndOthers, ended, endFailure } = list;
  useDoubleTapGuard(sessions.length);
  return (
    <>
      {(canEndOthers || isEnding) && (
        <Button
          kind="danger"
          label={catalogText('app.sessionsEndOthers')}
          isDisabled={!canEndOthers}
          onPress={onEndOthers}
          id="sessions.endOthers"
        />
      )}
      {isEnding && <Spinner label={translate('Loading')} />}
      {ended && (
        <p className={styles.notice} role="status" data-testid="sessions.notice">
          {catalogText(ended === 'others' ? 'app.sessionsEndedOthers' : 'app.sessionClosed')}
        </p>
      )}
      {endFailure !== undefined && (
        <p className={styles.error} role="alert" data-testid="sessions.actionError">
          {failureText(endFailure)}
        </p>
      )}
      {list.isLoading && <Spinner label={translate('Loading')} />}
      {loading.state === 'failed' && (
        <div className={styles.failure}>
          <p>{catalogText('app.sessionsFailed')}</p>
          <p className={styles.notice}>{failureText(loading.error)}</p>
          <RetryButton kind="plain" isDisabled={isEnding} onRetry={() => void list.reload()} id="sessions.retry" />
        </div>
      )}
      {loading.state === 'loaded' && sessions.every((session) => session.isCurrent) && (
        <p className={styles.note}>{catalogText('app.sessionsEmpty')}</p>
      )}
      {sessions.map((session) => (
        <SessionCard key={session.id} session={session} isLocked={isEnding} onEnd={() => onEnd(session)} />
      ))}
    </>
  );
});
