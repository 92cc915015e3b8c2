import { Icon } from '../../../ui/icons/Icon';
import styles from './plan.module.css';

interface MarkProps {
  icon: string;
  /** The colour of the object's state. */
  colour: string;
  name: string;
  showsName: boolean;
  isSelected?: boolean;
  /** Whether the state may be outdated. */
  isStale?: boolean;
  id?: string;
}

/** The mark of an object on a plan or a map. A plain HTML button, since there can be hundreds. */
export function Mark({ icon, colour, name, showsName, isSelected, isStale, id }: MarkProps) {
  return (
    <button
      type="button"
      className={styles.mark}
      style={{ '--colour': colour }}
      aria-label={name}
      aria-pressed={isSelected}
      data-stale={isStale || undefined}
      data-testid={id}
    >
      <span>
        <Icon name={icon} size={22} />
      </span>
      {showsName && name && <small>{name}</small>}
    </button>
  );
}
