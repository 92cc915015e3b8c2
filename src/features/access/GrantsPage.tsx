import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { accessLabel } from '../../controls/sharing/accessLabel';
import { shareObjects } from '../../controls/sharing/shareObjects';
import { showObject } from '../../controls/showObject';
import { controllerNames, serialNumber, typeTitle } from '../../core/catalog/binding/facts';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { ListKind } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import type { Person } from '../../core/sharing/people';
import { SharingList, type SharingRequest } from '../../core/sharing/sharingList';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Segments } from '../../ui/choices/Segments';
import { confirm } from '../../ui/frames/confirm';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { PageEnd } from '../../ui/lists/PageEnd';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { type Services, useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './access.module.css';

type Mode = SharingRequest['mode'];

interface GrantsPageProps {
  friend: Person;
  /** With "own", the user picks one of their objects, with which the page closes. */
  mode: Mode;
  kind?: ListKind;
  close: (object?: CloudObject) => void;
}

/** "access.sharing" of the user's own objects. */
const ownSharing = { unshared: 0, shared: 1 };

const texts: Readonly<Record<Mode, { title: string; empty: string }>> = {
  given: { title: 'Friends issued', empty: 'Friends no issued' },
  received: { title: 'Friends received', empty: 'Friends no received' },
  own: { title: 'Friends choose object', empty: 'Friends no own objects' },
};

/** The devices or programmes that the user and a friend share with each other. */
const GrantsPage = observer(function GrantsPage({
  friend,
  mode,
  kind: initialKind = 'devices',
  close,
}: GrantsPageProps) {
  const [kind, setKind] = useState(initialKind);
  return (
    <PageFrame
      bar={
        <>
          <TitleBar title={translate(texts[mode].title)} />
          <div className={styles.tools}>
            <Segments
              label={translate('Friends object group')}
              options={[
                { value: 'devices', label: translate('Devices') },
                { value: 'programs', label: translate('Programms') },
              ]}
              value={kind}
              onChange={setKind}
              id="access.group"
            />
          </div>
        </>
      }
    >
      <Grants key={kind} friend={friend} mode={mode} kind={kind} onChoose={close} />
    </PageFrame>
  );
});
export default GrantsPage;

/** Gives up an object that a friend shares with the user, after a confirmation. */
function refuseObject({ hub, navigator }: Services, object: CloudObject): void {
  void confirm(navigator, {
    title: translate('Friends refuse'),
    message: `${object.name.trim() || typeTitle(object)}\n\n${translate('Friends refuse confirm')}`,
    confirmText: translate('Friends refuse'),
    isDestructive: true,
    id: 'access.refuse',
    run: () => hub.removal.refuse(object),
    errorText: (failure) => `${translate('Friends save failed')} ${commandFailureText(failure)}`,
  });
}

/**
 * Returns a function that tells objects apart if there are several controllers: by the name of their controller, or for
 * a controller by its serial number.
 */
function useControllerNames(kind: ListKind): (object: CloudObject) => string | undefined {
  const systemStates = useHub().lists.systemStates(kind);
  // Most events of a controller don't change its name.
  const namesBySystem = computed(() => controllerNames(systemStates.controllers), { equals: compareStructural }).get();
  return (object) => {
    if (namesBySystem.size < 2) return undefined;
    return object.isSystem ? serialNumber(object) : namesBySystem.get(object.systemId ?? -1);
  };
}

interface GrantsProps {
  friend: Person;
  mode: Mode;
  kind: ListKind;
  onChoose: (object: CloudObject) => void;
}

const Grants = observer(function Grants({ friend, mode, kind, onChoose }: GrantsProps) {
  const services = useServices();
  const { hub, navigator } = services;
  const sharingList = useHolder(
    () => new SharingList(hub.streams, hub.lists.services, { kind, friendId: friend.userId, mode }),
  );
  useHolder(() => ({ close: hub.removal.onDeleted((id) => sharingList.drop([id])) }));
  const controllerOf = useControllerNames(kind);
  const refresh = useRefresh(sharingList);
  const [shareError, setShareError] = useState<string>();

  const share = async (object: CloudObject) => {
    const sharing = object.valueAt('access.sharing');
    const isOwn = sharing === ownSharing.unshared || sharing === ownSharing.shared;
    setShareError(isOwn ? undefined : translate('Friends own objects only'));
    if (!isOwn) return;
    const { userId: id, name, alias, email } = friend;
    const person = { id, name, alias, email, permission: sharingList.permissions.get(object.id) ?? 0 };
    if (await shareObjects(navigator, hub, [object], { person, mayRevoke: true })) await sharingList.reload();
  };
  const shareAnother = async () => {
    const object = await navigator.push(GrantsPage, { friend, mode: 'own', kind });
    if (object) await share(object);
  };

  const { items, isLoaded, isLoading, hasMore, failure } = sharingList;
  const grantAction = { label: translate('AccessGrant'), onPress: () => void shareAnother(), id: 'access.grant' };
  const trailing = (object: CloudObject) => {
    const id = `access.object.${object.id}`;
    if (mode === 'given') {
      const label = accessLabel(sharingList.permissions.get(object.id) ?? 0);
      return <Button kind="pill" label={label} onPress={() => void share(object)} id={`${id}.permission`} />;
    }
    return (
      mode === 'received' && (
        <Button
          kind="pill"
          label={translate('Friends refuse')}
          isDestructive
          onPress={() => refuseObject(services, object)}
          id={`${id}.refuse`}
        />
      )
    );
  };
  return (
    <PullToRefresh onRefresh={refresh}>
      <div className={styles.page}>
        {shareError && (
          <p className={styles.error} role="alert">
            {shareError}
          </p>
        )}
        {items.length > 0 && (
          <Section look="card">
            {items.map((object) => (
              <SharedObject
                key={object.id}
                object={object}
                controller={controllerOf(object)}
                trailing={trailing(object)}
                onPress={() => (mode === 'own' ? onChoose(object) : void showObject(navigator, object))}
              />
            ))}
          </Section>
        )}
        {isLoading && (isLoaded ? <ProgressLine isBusy /> : <Skeleton kind="list" rows={4} />)}
        <PageEnd list={sharingList} distance={240} failureTitle={translate('AccessLoadFailed')} />
        {isLoaded && !isLoading && !failure && !items.length && !hasMore && (
          <EmptyState
            icon="qci-equipment"
            title={translate(texts[mode].empty)}
            action={mode === 'given' ? grantAction : undefined}
          />
        )}
        {mode === 'given' && items.length > 0 && (
          <div className={styles.buttons}>
            <Button {...grantAction} icon="plus" />
          </div>
        )}
      </div>
    </PullToRefresh>
  );
});

interface SharedObjectProps {
  object: CloudObject;
  controller: string | undefined;
  trailing: ReactNode;
  onPress: () => void;
}

const SharedObject = observer(function SharedObject({ object, controller, trailing, onPress }: SharedObjectProps) {
  const { id, type, name } = object;
  const title = typeTitle(object);
  return (
    <Row
      title={name || title}
      description={[name && title, controller].filter(Boolean).join(' · ')}
      leading={<Icon name={catalogIfLoaded()?.iconOf(type) ?? 'qci-cube'} />}
      trailing={trailing}
      hidesChevron={!!trailing}
      onPress={onPress}
      id={`access.object.${id}`}
    />
  );
});
