import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useConfirmLeaving } from '../../controls/useConfirmLeaving';
import { statusCodes } from '../../core/model/peoplePaths';
import { commandFailureText } from '../../core/objects/commandResults';
import { type Person, displayName } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { limitText } from '../../ui/fields/inputFilters';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { intoSight } from '../../ui/motion/intoSight';
import { lazy } from '../../ui/navigation/lazy';
import { useBack, useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { useExternalChange } from '../../ui/useExternalChange';
import styles from './access.module.css';
import { answerLabel, confirmAnswer } from './answerPerson';
import { PendingRequest } from './PendingRequest';
import { Relation } from './relation';
import { ReloadButton } from './ReloadButton';

const GrantsPage = lazy(() => import('./GrantsPage'));
const JournalPage = lazy(() => import('./JournalPage'));
const aliasFilter = limitText({ characters: 128 });

/** The answers that end a friendship, by its status. */
const endAnswers = new Map<number | undefined, PeopleAnswer>([
  [statusCodes.accepted, 'remove'],
  [statusCodes.rejected, 'cancel'],
]);

interface FriendPageProps {
  friend: Person;
  close: () => void;
}

/**
 * One friend: a pending request, the user's alias for them, and what both share. Leaving the page saves a changed
 * alias.
 */
export default observer(function FriendPage({ friend, close }: FriendPageProps) {
  const { app, hub, navigator } = useServices();
  const relation = useHolder(() => new Relation(hub, 'friends', friend.id, friend, app.notices));
  const [alias, setAlias] = useState(friend.alias);
  const [sentAlias, setSentAlias] = useState<string>();
  const { work, person = friend } = relation;
  const { isRunning: isBusy } = work;
  const { status } = person;
  useExternalChange(() => setAlias(person.alias), [person.alias]);

  const sendAnswer = async (choice: PeopleAnswer) => {
    if (!(await confirmAnswer(navigator, choice, { kind: 'friends' })) || !(await relation.answer(choice))) return;
    if (choice === 'cancel' || choice === 'remove') close();
    else void relation.reload();
  };
  const save = async () => {
    setSentAlias(alias);
    if (work.isRunning) {
      // The answer to the friend's request is in flight. If it fails, the page stays open and shows why.
      await when(() => !work.isRunning);
      if (work.failure !== undefined) return setSentAlias(undefined);
    }
    if (await work.run(() => hub.sharing.rename(person.userId, alias))) close();
  };
  const leave = () => {
    // From now on, a notice tells of a failure: an error on the page that slides out would go unread.
    work.detach();
    close();
  };
  // Going back again doesn't wait for the response, and after a failure discards the alias.
  const needsNoSave = alias === person.alias || alias === sentAlias;
  // A request that is being answered is still incoming; any other answer ends the friendship, and the alias with it.
  const isEnding = isBusy && status !== statusCodes.incoming;
  useBack(() => (needsNoSave || isEnding ? leave() : void save()));
  useConfirmLeaving(async () => {
    if (!needsNoSave && !isEnding) void save();
    return true;
  });
  const endAnswer = endAnswers.get(status);
  const saveButton = (
    <Button kind="text" label={translate('Save')} isBusy={isBusy} onPress={() => void save()} id="access.member.save" />
  );
  return (
    <PageFrame bar={<TitleBar title={displayName(person)} action={saveButton} id="access.member.status" />}>
      <div className={styles.page}>
        <Failure relation={relation} />
        <FriendRequest person={person} isBusy={isBusy} onAnswer={sendAnswer} />
        <Section look="card">
          <Row title={translate('Name')} value={person.name || '—'} />
          <Row title={translate('Email')} value={person.email || '—'} />
          <Row title={translate('Friends comment')} value={person.description || '—'} />
        </Section>
        <Section look="card" footer={translate('Friends alias hint')}>
          <TextField
            look="row"
            label={translate('Friends alias')}
            placeholder={person.name}
            value={alias}
            onChange={setAlias}
            onGiveUp={() => setAlias(person.alias)}
            filter={aliasFilter}
            isDisabled={isBusy}
            autoComplete="off"
            enterKeyHint="done"
            onEnter={(input) => input.blur()}
            id="access.member.alias"
          />
        </Section>
        <FriendLinks person={person} isBusy={isBusy} />
        {endAnswer && (
          <Section look="card">
            <Row
              title={answerLabel(endAnswer)}
              isDestructive
              hidesChevron
              isDisabled={isBusy}
              onPress={() => void sendAnswer(endAnswer)}
              id={`access.member.${endAnswer}`}
            />
          </Section>
        )}
      </div>
    </PageFrame>
  );
});

const Failure = observer(function Failure({ relation }: { relation: Relation }) {
  const { work, loading } = relation;
  if (work.failure === undefined && loading.state !== 'failed') return null;
  return (
    <div className={styles.failure} role="alert" ref={intoSight}>
      <p className={styles.error}>
        {work.failure === undefined
          ? `${translate('AccessLoadFailed')}\n${commandFailureText(loading.error)}`
          : `${translate('Friends save failed')} ${commandFailureText(work.failure)}`}
      </p>
      <ReloadButton relation={relation} id="access.member.retry" />
    </div>
  );
});

/** Leads to what the user and the friend share, and to what the friend has done. */
function FriendLinks({ person, isBusy }: { person: Person; isBusy: boolean }) {
  const navigator = useNavigator();
  const showGrants = (mode: 'given' | 'received') => void navigator.push(GrantsPage, { friend: person, mode });
  return (
    <Section look="card">
      <Row
        title={translate('Friends issued')}
        leading="qci-shared-with-someone"
        isDisabled={isBusy}
        onPress={() => showGrants('given')}
        id="access.member.issued"
      />
      <Row
        title={translate('Friends received')}
        leading="qci-shared-with-us"
        isDisabled={isBusy}
        onPress={() => showGrants('received')}
        id="access.member.received"
      />
      <Row
        title={translate('Journal')}
        leading="qci-journals"
        isDisabled={isBusy}
        onPress={() => void navigator.push(JournalPage, { friendId: person.id, title: translate('Journal') })}
        id="access.member.journal"
      />
    </Section>
  );
}

interface FriendRequestProps {
  person: Person;
  isBusy: boolean;
  onAnswer: (answer: PeopleAnswer) => Promise<void>;
}

/** The pending request between the user and a friend, if there is one. */
function FriendRequest({ person: { status, message }, isBusy, onAnswer }: FriendRequestProps) {
  const isIncoming = status === statusCodes.incoming;
  if (!isIncoming && status !== statusCodes.outgoing) return null;
  return (
    <PendingRequest
      message={message}
      hint={translate(isIncoming ? 'Friends incoming warning' : 'Friends outgoing hint')}
      answers={isIncoming ? ['accept', 'reject'] : ['cancel']}
      isBusy={isBusy}
      onAnswer={onAnswer}
      id="access.member"
    />
  );
}
