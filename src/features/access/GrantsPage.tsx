import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, type RefObject, useImperativeHandle, useRef, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { accessLabel } from '../../controls/sharing/accessLabel';
import { shareObjects } from '../../controls/sharing/shareObjects';
import { showObject } from '../../controls/showObject';
import { controllerLabel, detailBesideName } from '../../core/catalog/binding/deviceNames';
import { controllerNames, objectIcon, typeTitle } from '../../core/catalog/binding/facts';
import type { ListKind } from '../../core/lists/objectLists';
import { reloadAndRethrow } from '../../core/loading';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import type { Person } from '../../core/sharing/people';
import { SharingList, type SharingRequest } from '../../core/sharing/sharingList';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import { confirm } from '../../ui/frames/confirm';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { PageEnd } from '../../ui/lists/PageEnd';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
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

const titles: Readonly<Record<Mode, string>> = {
  given: 'Friends issued',
  received: 'Friends received',
  own: 'Friends choose object',
};

const kindLabels: Readonly<Record<ListKind, string>> = { devices: 'Devices', programs: 'Programms' };

/** The devices or programmes that the user and a friend share with each other. */
const GrantsPage = observer(function GrantsPage({
  friend,
  mode,
  kind: initialKind = 'devices',
  close,
}: GrantsPageProps) {
  const [kind, setKind] = useState(initialKind);
  const shareAnother = useRef<() => void>(null);
  const grantButton = (
    <Button
      kind="round"
      icon="plus"
      label={translate('AccessGrant')}
      onPress={() => shareAnother.current?.()}
      id="access.grant"
    />
  );
  const kindMenu = (
    <PopupMenu
      label={translate('Friends object group')}
      button={
        <Pressable
          className={styles.kind!}
          aria-label={`${translate('Friends object group')}: ${translate(kindLabels[kind])}`}
          data-testid="access.group"
        >
          <span>{translate(kindLabels[kind])}</span>
          <Icon name="down" size={18} />
        </Pressable>
      }
      groups={[
        (['devices', 'programs'] as const).map((value) => ({
          id: `access.group.${value}`,
          label: translate(kindLabels[value]),
          isSelected: value === kind,
          onPress: () => setKind(value),
        })),
      ]}
    />
  );
  return (
    <PageFrame
      bar={
        <>
          <TitleBar title={translate(titles[mode])} action={mode === 'given' && grantButton} />
          <div className={styles.tools}>{kindMenu}</div>
        </>
      }
    >
      {mode === 'given' && <GivenObjects key={kind} friend={friend} kind={kind} shareAnother={shareAnother} />}
      {mode === 'received' && <ReceivedObjects key={kind} friend={friend} kind={kind} />}
      {mode === 'own' && <OwnObjects key={kind} friend={friend} kind={kind} onChoose={close} />}
    </PageFrame>
  );
});
export default GrantsPage;

interface ObjectsProps {
  friend: Person;
  kind: ListKind;
}

/** The list of one mode, without objects that are deleted while the page is open. */
function useSharingList({ friend, kind }: ObjectsProps, mode: Mode): SharingList {
  const hub = useHub();
  const list = useHolder(
    () => new SharingList(hub.streams, hub.lists.services, { kind, friendId: friend.userId, mode }),
  );
  useHolder(() => ({ close: hub.removal.onDeleted((id) => list.drop([id])) }));
  return list;
}

/** The user's objects that the friend may use, with the friend's access to each. */
const GivenObjects = observer(function GivenObjects(props: ObjectsProps & { shareAnother: RefObject<unknown> }) {
  const { friend, kind } = props;
  const { hub, navigator } = useServices();
  const list = useSharingList(props, 'given');
  const [error, setError] = useState<string>();

  const share = async (object: CloudObject) => {
    const sharing = object.valueAt('access.sharing');
    const isOwn = sharing === ownSharing.unshared || sharing === ownSharing.shared;
    setError(isOwn ? undefined : translate('Friends own objects only'));
    if (!isOwn) return;
    const { userId: id, name, alias, email } = friend;
    const person = { id, name, alias, email, permission: list.permissions.get(object.id) ?? 1 };
    const isChanged = await shareObjects(navigator, hub, [object], { person, mayRevoke: true });
    // Also after a failure: the cloud may have changed the access, and only its answer got lost.
    if (isChanged !== undefined) await list.reload();
  };
  const levelText = ({ id }: CloudObject) => {
    const level = list.permissions.get(id);
    // The levels arrive after the objects.
    return level === undefined ? translate('Access') : accessLabel(level);
  };
  const shareAnother = async () => {
    const object = await navigator.push(GrantsPage, { friend, mode: 'own', kind });
    if (object) await share(object);
  };
  useImperativeHandle(props.shareAnother, () => () => void shareAnother());
  return (
    <ObjectRows
      list={list}
      kind={kind}
      error={error}
      emptyTitle={translate('Friends no issued')}
      trailing={(object) => (
        <Button
          kind="pill"
          label={levelText(object)}
          onPress={() => void share(object)}
          id={`access.object.${object.id}.permission`}
        />
      )}
      action={{ label: translate('AccessGrant'), onPress: () => void shareAnother() }}
    />
  );
});

/** The friend's objects that the user may use, and can give up. */
const ReceivedObjects = observer(function ReceivedObjects(props: ObjectsProps) {
  const { hub, navigator } = useServices();
  const list = useSharingList(props, 'received');
  const refuse = (object: CloudObject) =>
    confirm(navigator, {
      title: translate('Friends refuse'),
      message: `${object.name.trim() || typeTitle(object)}\n\n${translate('Friends refuse confirm')}`,
      confirmText: translate('Friends refuse'),
      isDestructive: true,
      id: 'access.refuse',
      run: () => hub.removal.refuse(object).catch(reloadAndRethrow(() => list.reload())),
      errorText: (failure) => `${translate('Friends save failed')} ${commandFailureText(failure)}`,
    });
  return (
    <ObjectRows
      list={list}
      kind={props.kind}
      emptyTitle={translate('Friends no received')}
      trailing={(object) => (
        <Button
          kind="text"
          label={translate('Friends refuse')}
          isDestructive
          onPress={() => void refuse(object)}
          className={styles.refuse}
          id={`access.object.${object.id}.refuse`}
        />
      )}
    />
  );
});

/** The user's objects, to choose one from. */
const OwnObjects = observer(function OwnObjects(props: ObjectsProps & { onChoose: (object: CloudObject) => void }) {
  const list = useSharingList(props, 'own');
  const { kind, onChoose } = props;
  return <ObjectRows list={list} kind={kind} emptyTitle={translate('Friends no own objects')} onChoose={onChoose} />;
});

/** The names of the account's controllers, by id. */
function useControllerNames(kind: ListKind): ReadonlyMap<number, string> {
  const systemStates = useHub().lists.systemStates(kind);
  // Most events of a controller don't change its name.
  return computed(() => controllerNames(systemStates.controllers), { equals: compareStructural }).get();
}

interface ObjectRowsProps {
  list: SharingList;
  kind: ListKind;
  error?: string;
  emptyTitle: string;
  /** The button in place of the rows, if there are none. */
  action?: { label: string; onPress: () => void };
  /** Returns the button below an object's name. */
  trailing?: (object: CloudObject) => ReactNode;
  /** Called with the tapped object. Without it, a tap opens the object's page. */
  onChoose?: (object: CloudObject) => void;
}

const ObjectRows = observer(function ObjectRows(props: ObjectRowsProps) {
  const { list, kind, error, emptyTitle, action, trailing, onChoose } = props;
  const navigator = useNavigator();
  const namesBySystem = useControllerNames(kind);
  const refresh = useRefresh(list);
  const { items, isLoaded, isLoading, hasMore, failure } = list;
  return (
    <PullToRefresh onRefresh={refresh}>
      <div className={styles.page}>
        {error && (
          <p className={styles.error} role="alert">
            {error}
          </p>
        )}
        {items.length > 0 && (
          <Section look="card">
            {items.map((object) => (
              <SharedObject
                key={object.id}
                object={object}
                controller={controllerLabel(object, namesBySystem)}
                trailing={trailing?.(object)}
                onPress={() => (onChoose ? onChoose(object) : void showObject(navigator, object))}
              />
            ))}
          </Section>
        )}
        {isLoading && (isLoaded ? <ProgressLine isBusy /> : <Skeleton kind="list" rows={4} />)}
        <PageEnd list={list} distance={240} failureTitle={translate('AccessLoadFailed')} />
        {isLoaded && !isLoading && !failure && !items.length && !hasMore && (
          <EmptyState icon="qci-equipment" title={emptyTitle} action={action} />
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
  const { id, name } = object;
  const details = [name && detailBesideName(object), controller].filter(Boolean).join(' · ');
  return (
    <Row
      title={
        <span className={styles.object}>
          {name || typeTitle(object)}
          {details && <small>{details}</small>}
        </span>
      }
      below={trailing}
      leading={
        <span className={styles.icon}>
          <Icon name={objectIcon(object)} size={28} />
        </span>
      }
      hidesChevron={!!trailing}
      onPress={onPress}
      id={`access.object.${id}`}
    />
  );
});
