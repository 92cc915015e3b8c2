import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { accessLabel } from '../../../controls/sharing/accessLabel';
import { shareObjects } from '../../../controls/sharing/shareObjects';
import { Loading } from '../../../core/loading';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { commandFailureText } from '../../../core/objects/commandResults';
import { fetchObjectUsers, type ObjectUser, type ObjectUsers, displayName } from '../../../core/sharing/people';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { confirm } from '../../../ui/frames/confirm';
import { lazy } from '../../../ui/navigation/lazy';
import { useHolder } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { EmptyState } from '../../../ui/states/EmptyState';
import { ErrorBox } from '../../../ui/states/ErrorBox';
import { ProgressLine } from '../../../ui/states/ProgressLine';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import { isReceived } from '../isReceived';
import styles from './access.module.css';

const AccessPage = lazy(() => import('../../access/AccessPage'));

/** The users of an object; if it belongs to another user, its owner and the user's own rights. */
export default observer(function Access({ object }: TabProps) {
  const { app } = useServices();
  const { users } = useHolder(() => {
    const users = new Loading(() => fetchObjectUsers(app.newCabinet, object.id));
    return { users, open: () => void users.load(), close: () => users.close() };
  });
  return (
    <div className={styles.access}>
      {isReceived(object) ? (
        <ReceivedObject object={object} users={users} />
      ) : (
        <OwnObject object={object} users={users} />
      )}
    </div>
  );
});

interface PartProps {
  object: CloudObject;
  users: Loading<ObjectUsers>;
}

const OwnObject = observer(function OwnObject({ object, users }: PartProps) {
  const { hub, navigator } = useServices();
  const sharedUsers = users.value?.users ?? [];
  const share = async (person?: ObjectUser) => {
    const isChanged = await shareObjects(navigator, hub, [object], { person, users: sharedUsers, mayRevoke: true });
    // Also after a failure: the cloud may have changed the access, and only its answer got lost.
    if (isChanged !== undefined) await users.load();
  };
  const openFriends = async () => {
    await navigator.push(AccessPage, {});
    // A friend's removal may still be in flight.
    await hub.sharing.settled;
    await users.load();
  };
  return (
    <>
      <Section
        look="card"
        footer={
          <>
            {translate('AccessOwnerDescription')}{' '}
            <Pressable className={styles.link!} onPress={() => void openFriends()} data-testid="access.friends">
              {translate('Friends title')}
            </Pressable>
          </>
        }
      >
        <Row title={translate('AccessGrantTitle')} leading="plus" onPress={() => void share()} id="access.grant" />
      </Section>
      <Loaded users={users}>
        {sharedUsers.length ? (
          <Section title={translate('AccessUsers')} look="card">
            <div className={styles.columns} aria-hidden="true">
              <span className={styles.who}>
                <span>{translate('Name')}</span>
                <span>{translate('Email')}</span>
              </span>
              <span className={styles.level}>{translate('AccessPermission')}</span>
            </div>
            {sharedUsers.map((user) => (
              <Row
                key={user.id}
                title={
                  <span className={styles.who}>
                    <span>{displayName(user)}</span>
                    {user.email !== displayName(user) && <small>{user.email}</small>}
                  </span>
                }
                trailing={
                  <span className={styles.level}>
                    <Button
                      kind="pill"
                      label={accessLabel(user.permission)}
                      onPress={() => void share(user)}
                      id={`access.user.${user.id}.permission`}
                    />
                  </span>
                }
              />
            ))}
          </Section>
        ) : (
          // A friend who has just got access is missing from the old list.
          users.state === 'loaded' && (
            <p className={styles.note} data-testid="access.panel.empty">
              {translate('AccessEmptyUsers')}
            </p>
          )
        )}
      </Loaded>
    </>
  );
});

const ReceivedObject = observer(function ReceivedObject({ object, users }: PartProps) {
  const { hub, navigator } = useServices();
  const owner = users.value?.owner;
  const refuse = async () => {
    const isDone = await confirm(navigator, {
      title: translate('AccessRefuse'),
      message: translate('AccessRefuseDescription'),
      confirmText: translate('AccessRefuse'),
      isDestructive: true,
      id: 'access.refuse',
      run: () => hub.removal.refuse(object),
      errorText: (failure) => `${translate('AccessSaveError')} ${commandFailureText(failure)}`,
    });
    if (isDone) navigator.go('/devices');
  };
  return (
    <Loaded users={users}>
      <Section look="card">
        <Row
          title={translate('AccessOwner')}
          value={owner ? displayName(owner) : '- -'}
          description={owner && owner.email !== displayName(owner) && owner.email}
        />
        <Row title={translate('AccessPermission')} value={accessLabel(Number(object.valueAt('access.permission')))} />
      </Section>
      <Section look="card">
        <Row
          title={translate('AccessRefuseDescription')}
          below={
            <div className={styles.refuse}>
              <Button
                kind="pill"
                label={translate('AccessRefuse')}
                isDestructive
                onPress={() => void refuse()}
                id="access.refuse"
              />
            </div>
          }
        />
      </Section>
    </Loaded>
  );
});

/** Shows its children once the users are loaded, even if a reload fails. */
const Loaded = observer(function Loaded({ users, children }: { users: Loading<ObjectUsers>; children: ReactNode }) {
  const { state, value } = users;
  const retry = { onRetry: () => void users.load(), retryId: 'access.panel.retry' };
  if (value)
    return (
      <>
        {state === 'failed' && (
          <div className={styles.inset}>
            <ErrorBox text={translate('AccessLoadFailed')} {...retry} />
          </div>
        )}
        {children}
        {state === 'loading' && <ProgressLine isBusy />}
      </>
    );
  if (state !== 'failed') return <Skeleton kind="settings" rows={2} />;
  return (
    <EmptyState
      icon="alert"
      title={translate('AccessLoadFailed')}
      retryLabel={translate('AccessLoadRetry')}
      {...retry}
    />
  );
});
