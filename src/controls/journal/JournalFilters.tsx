import { observer } from 'mobx-react-lite';
import type { Journal } from '../../core/lists/journal';
import { translate } from '../../core/texts/translate';
import { type Chip, Chips } from '../../ui/choices/Chips';
import { pickPeriod } from '../../ui/dates/pickPeriod';
import { useServices } from '../../ui/services';
import { pickObject } from '../picker/pickObject';
import { periodText } from './eventTime';
import styles from './journal.module.css';
import { pickPerson } from './pickPerson';

interface JournalFiltersProps {
  journal: Journal;
  /** Whether the caller has chosen the objects, which hides the filters by objects and by person. */
  hasFixedObjects: boolean;
  /** Whether the caller has chosen the person, which hides the filter by person. */
  hasFixedPerson: boolean;
}

const day = 86_400_000;

/** Filters a journal by period, objects and person, and sorts it. */
export const JournalFilters = observer(function JournalFilters(props: JournalFiltersProps) {
  const { journal, hasFixedObjects, hasFixedPerson } = props;
  const { hub, navigator } = useServices();
  const { query, period: loadedPeriod } = journal;
  const { from, to, objects = [], person, isOldestFirst = false } = query;

  const choosePeriod = async () => {
    const now = Date.now();
    const newPeriod = await pickPeriod(navigator, {
      from: from ?? loadedPeriod?.from ?? new Date(now - day),
      to: to ?? loadedPeriod?.to ?? new Date(now),
    });
    if (newPeriod) await journal.setQuery({ from: newPeriod.from, to: newPeriod.to });
  };
  const chooseObjects = async () => {
    const chosen = await pickObject(navigator, { chosen: objects, isMultiple: true, offersAll: true });
    if (chosen) await journal.setQuery({ objects: chosen, objectIds: chosen.map(({ id }) => id) });
  };
  const choosePerson = async () => {
    const chosen = await pickPerson(navigator, hub, person);
    if (chosen) await journal.setQuery({ person: chosen.person });
  };

  const chips: (Chip | false)[] = [
    {
      id: 'journal.period',
      label: translate('Period'),
      icon: 'qci-date-time',
      isSelected: !!from && !!to,
      hasChevron: true,
      onPress: () => void choosePeriod(),
    },
    !hasFixedObjects && {
      id: 'journal.objects',
      label: translate('Objects') + (objects.length ? ` (${objects.length})` : ''),
      icon: 'qci-cube',
      isSelected: objects.length > 0,
      hasChevron: true,
      onPress: () => void chooseObjects(),
    },
    !hasFixedObjects &&
      !hasFixedPerson && {
        id: 'journal.member',
        label: person?.name ?? translate('Journal participant'),
        icon: 'qci-friends',
        isSelected: !!person,
        hasChevron: true,
        onPress: () => void choosePerson(),
      },
    {
      id: 'journal.order',
      label: translate(isOldestFirst ? 'Oldest first' : 'Newest first'),
      icon: 'qci-list-reorder-toggle',
      isSelected: isOldestFirst,
      onPress: () => void journal.setQuery({ isOldestFirst: !isOldestFirst }),
    },
  ];
  const shownPeriod = from && to ? { from, to } : loadedPeriod;
  return (
    <div className={styles.filters}>
      <Chips chips={chips.filter((chip) => chip !== false)} />
      <p className={styles.period}>{shownPeriod && periodText(shownPeriod)}</p>
    </div>
  );
});
