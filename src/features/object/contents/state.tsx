import { observer } from 'mobx-react-lite';
import { RowGroups } from '../../../controls/RowGroups';
import { buderusText } from '../../../core/catalog/binding/buderus/modules';
import { stateGroups } from '../../../core/catalog/binding/buderus/state';
import type { TabProps } from '../contents';
import styles from './information.module.css';

/** The state and readings of a Buderus module. */
export default observer(function State({ object }: TabProps) {
  const groups = stateGroups(object);
  if (!groups.length) return <p className={styles.nothing}>{buderusText('NothingActive')}</p>;
  return (
    <div className={styles.information}>
      <RowGroups groups={groups} />
    </div>
  );
});
