import { observer } from 'mobx-react-lite';
import { type PeopleKind, type Person, personContacts, displayName } from '../../core/sharing/people';
import { longPressHandlers } from '../../ui/lists/longPressHandlers';
import type { Selection } from '../../ui/lists/selection';
import { CheckRow } from '../../ui/rows/CheckRow';
import { Row } from '../../ui/rows/Row';
import styles from './access.module.css';
import { OwnAccountMark } from './OwnAccountMark';

interface PersonRowProps {
  person: Person;
  kind: PeopleKind;
  selection: Selection<Person>;
  onOpen: (person: Person) => Promise<void>;
}

/** A friend or technician. A tap opens their page; a long press starts a selection, in which taps select. */
export const PersonRow = observer(function PersonRow({ person, kind, selection, onOpen }: PersonRowProps) {
  const { alias, name, isOwnAccount } = person;
  const id = `access.${kind === 'friends' ? 'friend' : 'technician'}.${person.id}`;
  const title = displayName(person);
  const contacts = personContacts(person);
  const content = {
    title: alias && name ? `${title} · ${name}` : title,
    description: contacts !== title && contacts,
    below: isOwnAccount && <OwnAccountMark />,
  };
  if (selection.isOn)
    return (
      <div className={styles.selectable} data-selected={selection.has(person) || undefined}>
        <CheckRow
          {...content}
          isChecked={selection.has(person)}
          isDisabled={selection.isBusy}
          onChange={() => selection.toggle(person)}
          id={id}
        />
      </div>
    );
  return (
    <div {...longPressHandlers(() => selection.begin(person))}>
      <Row
        {...content}
        leading={
          <span className={styles.avatar} aria-hidden="true">
            {[...title][0]?.toUpperCase()}
          </span>
        }
        onPress={() => void onOpen(person)}
        id={id}
      />
    </div>
  );
});
