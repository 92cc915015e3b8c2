import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { statusCodes } from '../../core/model/peoplePaths';
import { commandFailureText } from '../../core/objects/commandResults';
import { type Person, personContacts, displayName, phoneText } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { intoSight } from '../../ui/motion/intoSight';
import { BackButton } from '../../ui/navigation/BackButton';
import { useBack, useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './access.module.css';
import { answerLabel, confirmAnswer } from './answerPerson';
import { OwnAccountMark } from './OwnAccountMark';
import { PendingRequest } from './PendingRequest';
import { Relation } from './relation';
import { ReloadButton } from './ReloadButton';

interface TechnicianPageProps {
  id: number;
  close: () => void;
}

/** A technician who asks for access to the account, has it, or was rejected. */
export default observer(function TechnicianPage({ id, close }: TechnicianPageProps) {
  const { app, hub, navigator } = useServices();
  const relation = useHolder(() => new Relation(hub, 'technicians', id, undefined, app.notices));
  useEffect(() => void relation.reload(), [relation]);
  const { hasAnswered, person, loading } = relation;
  const { isRunning: isBusy, failure } = relation.work;
  const leave = () => {
    if (!isBusy) close();
  };
  useBack(leave);

  const sendAnswer = async (choice: PeopleAnswer) => {
    const includesUser = person?.isOwnAccount;
    if (!(await confirmAnswer(navigator, choice, { kind: 'technicians', includesUser }))) return;
    if (await relation.answer(choice)) await relation.reload();
  };
  const error = failure ?? (loading.state === 'failed' ? loading.error : undefined);
  const back = <BackButton isDisabled={isBusy} onPress={leave} id="access.technician.back" />;
  return (
    <PageFrame
      bar={
        <>
          <TitleBar title={translate('Technicians title')} leading={back} />
          <ProgressLine isBusy={isBusy || loading.state === 'loading'} />
        </>
      }
    >
      <div className={styles.page}>
        {error !== undefined && (
          <div className={styles.failure} role="alert" ref={intoSight}>
            <p className={styles.error} data-testid="access.technician.error">
              {commandFailureText(error)}
            </p>
            <ReloadButton relation={relation} id="access.technician.retry" />
            {failure === undefined && hasAnswered && <p>{translate('Technicians answer saved')}</p>}
          </div>
        )}
        {person && (
          <>
            <StatusSection person={person} isBusy={isBusy} hasAnswered={hasAnswered} onAnswer={sendAnswer} />
            <Profile person={person} />
          </>
        )}
      </div>
    </PageFrame>
  );
});

interface StatusSectionProps {
  person: Person;
  isBusy: boolean;
  hasAnswered: boolean;
  onAnswer: (answer: PeopleAnswer) => Promise<void>;
}

function StatusSection({ person, isBusy, hasAnswered, onAnswer }: StatusSectionProps) {
  const { status, isOwnAccount, message } = person;
  if (status === statusCodes.incoming)
    return (
      // Hides an answered request, even if the cloud still reports it as pending.
      !hasAnswered && (
        <PendingRequest
          sender={
            <>
              <p className={styles.name}>{displayName(person)}</p>
              <p className={styles.hint}>{personContacts(person)}</p>
              {isOwnAccount && <OwnAccountMark />}
            </>
          }
          message={message}
          hint={translate(isOwnAccount ? 'Technicians own request warning' : 'Technicians accept warning')}
          answers={['accept', 'reject']}
          isBusy={isBusy}
          onAnswer={onAnswer}
          id="access.technician"
        />
      )
    );
  if (status === statusCodes.accepted)
    return (
      <Section look="card">
        <div className={styles.request}>
          <p data-testid="access.technician.accepted">{translate('Technicians full access')}</p>
          <Button
            kind="danger"
            label={answerLabel('remove')}
            isDisabled={isBusy}
            onPress={() => void onAnswer('remove')}
            id="access.technician.remove"
          />
        </div>
      </Section>
    );
  return (
    status === statusCodes.rejected && (
      <Section look="card">
        <p className={styles.request}>{translate('Technicians rejected')}</p>
      </Section>
    )
  );
}

function Profile({ person }: { person: Person }) {
  const { name, email, phone, profile, description, isOwnAccount } = person;
  const facts = [
    ['Name', name],
    ['Email', email],
    ['Technicians phone', phoneText(phone)],
    ['Technicians profile description', profile],
    ['Friends comment', description],
  ] as const;
  return (
    <Section look="card">
      <div className={styles.request}>
        <h2 className={styles.heading}>{displayName(person)}</h2>
        {isOwnAccount && <OwnAccountMark />}
      </div>
      {facts.map(([title, value]) => (
        <Row key={title} title={translate(title)} value={value || '—'} />
      ))}
    </Section>
  );
}
