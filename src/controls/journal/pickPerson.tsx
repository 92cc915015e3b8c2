import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import type { Hub } from '../../core/hub';
import type { JournalPerson, JournalQuery } from '../../core/lists/journal';
import { People, type PeopleKind, personContacts, displayName } from '../../core/sharing/people';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Segments } from '../../ui/choices/Segments';
import { SearchField } from '../../ui/fields/SearchField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { PageEnd } from '../../ui/lists/PageEnd';
import { BackButton } from '../../ui/navigation/BackButton';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './journal.module.css';

/** Without a person, everybody is chosen. */
export interface PersonChoice {
  person?: JournalPerson;
}

type PersonKey = Pick<JournalPerson, 'id' | 'isTechnician'>;

interface PersonPageProps {
  hub: Pick<Hub, 'userSettings'>;
  currentPerson?: JournalQuery['person'];
  close: (choice?: PersonChoice) => void;
}

const PersonPage = observer(function PersonPage({ hub, currentPerson, close }: PersonPageProps) {
  const { userSettings } = hub;
  const ownId = userSettings.get('user.id');
  const back = <BackButton label={translate('Cancel')} onPress={() => close()} id="journal.member.back" />;
  return (
    <PageFrame bar={<TitleBar title={translate('Journal participant')} leading={back} />}>
      <div className={styles.people}>
        <Section look="card">
          <Row
            title={translate('All participants')}
            {...selectionProps(currentPerson, undefined)}
            hidesChevron
            onPress={() => close({})}
            id="journal.member.all"
          />
          {typeof ownId === 'number' && (
            <Row
              title={translate('Journal own actions')}
              description={userSettings.email}
              hidesChevron
              onPress={() =>
                close({ person: { id: ownId, name: translate('Journal own actions'), isTechnician: false } })
              }
              id="journal.member.own"
            />
          )}
        </Section>
        <PeopleSearch currentPerson={currentPerson} onChoose={(person) => close({ person })} />
      </div>
    </PageFrame>
  );
});

/** Marks the row of the current choice, which is undefined for everybody. */
function selectionProps(current: PersonKey | undefined, row: PersonKey | undefined) {
  const isSelected = current?.id === row?.id && current?.isTechnician === row?.isTechnician;
  return { isSelected, trailing: isSelected && <Icon name="check" size={20} /> };
}

const searchDelay = 250;

interface PeopleSearchProps {
  currentPerson: JournalQuery['person'];
  onChoose: (person: JournalPerson) => void;
}

/** The user's friends or technicians, with a search. */
const PeopleSearch = observer(function PeopleSearch({ currentPerson, onChoose }: PeopleSearchProps) {
  const { newCabinet, foreground } = useApp();
  const people = useHolder(() => {
    const kind: PeopleKind = currentPerson?.isTechnician ? 'technicians' : 'friends';
    return new People(newCabinet, { kind, status: 'accepted' }, foreground);
  });
  const searchTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(searchTimer.current), []);
  const [searchText, setSearchText] = useState('');

  const { kind } = people.query;
  const isTechnician = kind === 'technicians';
  const { isLoading, hasMore, failure } = people;
  const search = (text: string) => {
    setSearchText(text);
    people.dropAnswer();
    clearTimeout(searchTimer.current);
    searchTimer.current = setTimeout(() => void people.setQuery({ text }), searchDelay);
  };
  const chooseKind = (newKind: PeopleKind) => {
    clearTimeout(searchTimer.current);
    void people.setQuery({ kind: newKind, text: searchText });
  };
  return (
    <>
      <div className={styles.search}>
        <Segments
          label={translate('Journal participant')}
          options={[
            { value: 'friends', label: translate('Friends title') },
            { value: 'technicians', label: translate('Journal technicians') },
          ]}
          value={kind}
          onChange={chooseKind}
          id="journal.member.kind"
        />
        <SearchField onChange={search} id="journal.member.search" />
      </div>
      {people.people.length > 0 && (
        <Section look="card">
          {people.people.map((person) => (
            <Row
              key={person.id}
              title={<span className={styles.name}>{displayName(person)}</span>}
              description={personContacts(person)}
              {...selectionProps(currentPerson, { id: person.id, isTechnician })}
              hidesChevron
              onPress={() => onChoose({ id: person.id, name: displayName(person), isTechnician })}
              id={`journal.member.${person.id}`}
            />
          ))}
        </Section>
      )}
      <ProgressLine isBusy={isLoading} />
      {people.isLoaded && !people.people.length && !hasMore && !failure && (
        <EmptyState icon="qci-friends" title={translate('No data')} />
      )}
      <PageEnd
        list={people}
        distance={200}
        failureTitle={translate('Error')}
        retryLabel={translate('Retry')}
        retryId="journal.member.retry"
      />
    </>
  );
});

/** Lets the user choose whose actions a journal shows; undefined if he leaves without a choice. */
export function pickPerson(
  navigator: AppNavigator,
  hub: PersonPageProps['hub'],
  currentPerson?: JournalQuery['person'],
): Promise<PersonChoice | undefined> {
  return navigator.push(PersonPage, { hub, currentPerson });
}
