import { observer } from 'mobx-react-lite';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { Icon } from '../../ui/icons/Icon';
import styles from './notifications.module.css';

interface AboutProps {
  icon: string;
  title: string;
  text?: string;
  /** The text before the names of the controllers. */
  systemsCaption: string;
  systems: readonly Pick<ObjectRecord, 'name'>[];
}

/** The head of a page: how the user is notified, and about which controllers. */
export const About = observer(function About({ icon, title, text, systemsCaption, systems }: AboutProps) {
  return (
    <header className={styles.about}>
      <h2>
        <Icon name={icon} size={27} />
        {title}
      </h2>
      {text && <p>{text}</p>}
      <p>{`${systemsCaption} ${systems.map(({ name }) => name).join(', ')}`}</p>
    </header>
  );
});
