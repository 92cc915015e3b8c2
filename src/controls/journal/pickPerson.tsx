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

interface PersonPageProps {
  hub: Pick<Hub, 'userSettings'>;
  currentPerson?: JournalQuery['person'];
  close: (choice?: PersonChoice) => void;
}

const searchDelay = 250;

const PersonPage = observer(function PersonPage({ hub, currentPerson, close }: PersonPageProps) {
  const { userSettings } = hub;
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
  const ownId = userSettings.get('user.id');
  const search = (next: string) => {
    setSearchText(next);
    clearTimeout(searchTimer.current);
    searchTimer.current = setTimeout(() => void people.setQuery({ text: next }), searchDelay);
  };
  const chooseKind = (next: PeopleKind) => {
    clearTimeout(searchTimer.current);
    void people.setQuery({ kind: next, text: searchText });
  };
  const chooseOwnActions = () =>
    close({ person: { id: Number(ownId), name: translate('Journal own actions'), isTechnician: false } });
  /** Marks the current choice; without an id, that is everybody. */
  const selectionProps = (id?: number, ofTechnician?: boolean) => {
    const isSelected = currentPerson?.id === id && currentPerson?.isTechnician === ofTechnician;
    return { isSelected, trailing: isSelected && <Icon name="check" size={20} /> };
  };
  const back = <BackButton label={translate('Cancel')} onPress={() => close()} id="journal.member.back" />;
  return (
    <PageFrame bar={<TitleBar title={translate('Journal participant')} back={back} />}>
      <div className={styles.people}>
        <Section look="card">
          <Row
            title={translate('All participants')}
            {...selectionProps()}
            hidesChevron
            onPress={() => close({})}
            id="journal.member.all"
          />
          {typeof ownId === 'number' && (
            <Row
              title={translate('Journal own actions')}
              description={userSettings.email}
              {...selectionProps(ownId, false)}
              hidesChevron
              onPress={chooseOwnActions}
              id="journal.member.own"
            />
          )}
        </Section>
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
                title={displayName(person)}
                description={personContacts(person)}
                {...selectionProps(person.id, isTechnician)}
                hidesChevron
                onPress={() => close({ person: { id: person.id, name: displayName(person), isTechnician } })}
                id={`journal.member.${person.id}`}
              />
            ))}
          </Section>
        )}
        <ProgressLine isBusy={isLoading} />
        {people.isLoaded && !people.people.length && !hasMore && !failure && (
          <EmptyState icon="qci-friends" title={translate('No data')} />
        )}
        <PageEnd list={people} distance={200} retryId="journal.member.retry" />
      </div>
    </PageFrame>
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
