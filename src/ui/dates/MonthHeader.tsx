import { Button } from 'react-aria-components/Button';
import { CalendarHeading } from 'react-aria-components/Calendar';
import { Icon } from '../icons/Icon';
import styles from './MonthGrid.module.css';

/** The header of a calendar: its month, between the buttons for the previous and the next one. */
export function MonthHeader() {
  return (
    <header className={styles.header}>
      <Button slot="previous" className={styles.turn!}>
        <Icon name="back" />
      </Button>
      <CalendarHeading className={styles.title!} />
      <Button slot="next" className={styles.turn!}>
        <Icon name="forward" />
      </Button>
    </header>
  );
}
