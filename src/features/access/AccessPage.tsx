import { observer } from 'mobx-react-lite';
import { useMigration } from '../../controls/migration/useMigration';
import { statusCodes } from '../../core/model/peoplePaths';
import type { PeopleKind, PeopleStatus, Person } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Badge } from '../../ui/basics/Badge';
import { Button } from '../../ui/basics/Button';
import { Chips } from '../../ui/choices/Chips';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import { Segments } from '../../ui/choices/Segments';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageEnd } from '../../ui/lists/PageEnd';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { SelectionBar } from '../../ui/lists/SelectionBar';
import { useRefresh } from '../../ui/lists/useRefresh';
import { BackButton } from '../../ui/navigation/BackButton';
import { lazy } from '../../ui/navigation/lazy';
import { useBack, useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './access.module.css';
import { answerLabel, confirmAnswer } from './answerPerson';
import { inviteFriend } from './inviteFriend';
import { PeopleList } from './peopleList';
import { PersonRow } from './PersonRow';

const FriendPage = lazy(() => import('./FriendPage'));
const TechnicianPage = lazy(() => import('./TechnicianPage'));
const MigrationChips = lazy(
  () => import('../../controls/migration/MigrationChips'),
  () => null,
);

const statuses: Readonly<Record<PeopleKind, readonly PeopleStatus[]>> = {
  friends: ['accepted', 'incoming', 'outgoing', 'rejected'],
  technicians: ['incoming', 'accepted'],
};
const statusLabels: Readonly<Record<PeopleStatus, string>> = {
  accepted: 'Friends Accepted',
  incoming: 'Friends Incoming',
  outgoing: 'Friends Outgoing',
  rejected: 'Friends Rejected',
};
/** What the user can do with several people at once, by their status. */
const batchAnswers: Readonly<Record<PeopleStatus, readonly PeopleAnswer[]>> = {
  accepted: ['remove'],
  incoming: ['accept', 'reject'],
  outgoing: ['cancel'],
  rejected: ['cancel'],
};
const answerIcons: Readonly<Record<PeopleAnswer, string>> = {
  accept: 'check',
  reject: 'close',
  cancel: 'close',
  remove: 'qelvo-icon-trash-can',
};

/** The account's friends and technicians, with pending requests and a button to invite friends. */
export default observer(function AccessPage({ close }: { close: () => void }) {
  const { app, hub, navigator } = useServices();
  const list = useHolder(() => new PeopleList(hub, app.notices));
  const { people, selection } = list;
  const refresh = useRefresh(people, () => list.refresh());
  const migration = useMigration('sharing', (end) => end !== 'failed' && void list.refresh());
  useBack(() => (selection.isOn ? selection.leave() : close()));

  const invite = async () => {
    if (await inviteFriend(navigator, hub.sharing)) list.setQuery({ status: 'outgoing' });
    // The cloud may have sent the invitation, and only its answer got lost.
    else void list.reload();
  };
  const friendActions = (
    <>
      {migration && <MigrationChips migration={migration} id="access.friends" />}
      <Button
        kind="round"
        icon="plus"
        label={translate('Friends add')}
        onPress={() => void invite()}
        id="access.friends.add"
      />
    </>
  );
  const listTitle =
    people.query.kind === 'friends' ? (
      <TitleBar title={translate('Friends title')} action={friendActions} />
    ) : (
      <TitleBar title={translate('Technicians title')} />
    );
  return (
    <PageFrame
      bar={
        <>
          {selection.isOn ? selectionTitle(list) : listTitle}
          {selection.isOn ? <BatchBar list={list} /> : <ListControls list={list} />}
        </>
      }
    >
      <PullToRefresh onRefresh={refresh}>
        <Rows list={list} onInvite={() => void invite()} />
      </PullToRefresh>
    </PageFrame>
  );
});

/** The title bar during a selection. Not a view, so that the back button keeps the focus when the selection ends. */
function selectionTitle({ people, selection }: PeopleList) {
  const cancel = (
    <BackButton
      label={translate('Cancel')}
      isDisabled={selection.isBusy}
      onPress={() => selection.leave()}
      id={`access.${people.query.kind}.selection.cancel`}
    />
  );
  return <TitleBar title={translate('lists.selected', selection.items.length)} leading={cancel} />;
}

/** Selects which people are listed, and in what order. */
const ListControls = observer(function ListControls({ list }: { list: PeopleList }) {
  const pendingCounts = useHub().accountFeed.access;
  const { people, selection } = list;
  const { kind, status, order } = people.query;
  const tab = (value: PeopleKind, label: string) => {
    const count = pendingCounts[value];
    return { value, label, badge: !!count && <Badge count={count} id={`access.${value}.incoming-count`} /> };
  };
  const sortEntry = (value: 'asc' | 'desc', label: string) => ({
    id: `access.${kind}.sort.${value}`,
    label,
    isSelected: order === value,
    onPress: () => list.setQuery({ order: value }),
  });
  return (
    <div className={styles.tools}>
      <Segments
        label={translate('Access')}
        options={[tab('friends', translate('Friends title')), tab('technicians', translate('Technicians title'))]}
        value={kind}
        onChange={(next) => next !== kind && list.setQuery({ kind: next, status: 'accepted', text: '' })}
        id="access.kind"
      />
      <div className={styles.views}>
        <Chips
          chips={statuses[kind].map((one) => ({
            id: `access.${kind}.status.${one}`,
            label: translate(statusLabels[one]),
            isSelected: one === status,
            onPress: () => one !== status && list.setQuery({ status: one }),
          }))}
        />
        <PopupMenu
          button={{
            kind: 'round',
            icon: 'qci-sliders',
            label: translate('Friends display'),
            isSelected: order !== undefined,
            id: `access.${kind}.display.trigger`,
          }}
          label={translate('Friends display')}
          groups={[
            [
              sortEntry('asc', translate('Friends sort ascending')),
              sortEntry('desc', translate('Friends sort descending')),
            ],
            [{ id: `access.${kind}.select`, label: translate('Select'), onPress: () => selection.begin() }],
          ]}
        />
      </div>
    </div>
  );
});

const BatchBar = observer(function BatchBar({ list }: { list: PeopleList }) {
  const { navigator } = useServices();
  const { people, selection } = list;
  const { kind, status } = people.query;
  const answerSelected = async (choice: PeopleAnswer) => {
    const { items } = selection;
    const includesUser = items.some(({ isOwnAccount }) => isOwnAccount);
    if (await confirmAnswer(navigator, choice, { kind, count: items.length, includesUser }))
      await list.answerAll(choice);
  };
  return (
    <SelectionBar
      selection={selection}
      actions={batchAnswers[status].map((choice) => ({
        id: `access.${kind}.batch.${choice}`,
        label: answerLabel(choice),
        icon: answerIcons[choice],
        isDestructive: choice !== 'accept',
        onPress: () => void answerSelected(choice),
      }))}
      below={
        <Button
          kind="text"
          label={translate('lists.selectLoaded')}
          isDisabled={selection.isBusy || !people.people.length}
          onPress={() => selection.toggleAll()}
          className={styles.selectAll}
          id={`access.${kind}.select-all`}
        />
      }
    />
  );
});

interface RowsProps {
  list: PeopleList;
  onInvite: () => void;
}

const Rows = observer(function Rows({ list, onInvite }: RowsProps) {
  const { hub, navigator } = useServices();
  const { people, selection } = list;
  const { kind, status } = people.query;
  const { isLoaded, isLoading, hasMore, failure } = people;
  const openPerson = async (person: Person) => {
    const listedPerson = { ...person, status: person.status ?? statusCodes[status] };
    if (kind === 'friends') await navigator.push(FriendPage, { friend: listedPerson });
    else await navigator.push(TechnicianPage, { id: person.id });
    // An answer may still be in flight. The list can't show it before it has arrived.
    await hub.sharing.settled;
    await list.reload();
  };
  const canInvite = kind === 'friends' && (status === 'accepted' || status === 'outgoing');
  return (
    <div className={styles.page}>
      {people.people.length > 0 && (
        <Section look="card">
          {people.people.map((person) => (
            <PersonRow key={person.id} person={person} kind={kind} selection={selection} onOpen={openPerson} />
          ))}
        </Section>
      )}
      {isLoading && (isLoaded ? <ProgressLine isBusy /> : <Skeleton kind="list" rows={4} />)}
      {isLoaded && !isLoading && !failure && !people.people.length && !hasMore && (
        <EmptyState
          icon={kind === 'friends' ? 'qci-friends' : 'qci-installer'}
          title={emptyText(kind, status)}
          action={canInvite ? { label: translate('Friends add'), onPress: onInvite } : undefined}
        />
      )}
      {!selection.isBusy && (
        <PageEnd
          list={people}
          distance={240}
          failureTitle={translate('AccessLoadFailed')}
          retryId={`access.${kind}.error`}
        />
      )}
    </div>
  );
});

function emptyText(kind: PeopleKind, status: PeopleStatus): string {
  if (kind === 'technicians')
    return translate(status === 'incoming' ? 'Technicians empty incoming' : 'Technicians empty accepted');
  const keys: Readonly<Record<PeopleStatus, string>> = {
    accepted: 'Friends empty accepted',
    incoming: 'Friends empty incoming',
    outgoing: 'Friends empty outgoing',
    rejected: 'Friends empty rejected',
  };
  return translate(keys[status]);
}
