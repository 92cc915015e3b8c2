import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ObjectLine } from '../../controls/ObjectLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { AccountList } from './accountList';
import { Below, FoldButton } from './branch';
import styles from './lists.module.css';

interface TreeProps {
  list: AccountList;
  onOpen: (object: CloudObject) => void;
}

/** The systems, each with its devices or programmes below it. */
export const Tree = observer(function Tree({ list, onOpen }: TreeProps) {
  return (
    <ul className={styles.card}>
      {list.tree!.items.map((system) => (
        <Branch key={system.id} list={list} object={system} onOpen={onOpen} />
      ))}
    </ul>
  );
});

interface BranchProps extends TreeProps {
  object: CloudObject;
  isOffline?: boolean;
}

const Branch = observer(function Branch({ list, object, isOffline = false, onOpen }: BranchProps) {
  const { isSystem } = object;
  // Computed, so that an event of the system doesn't draw all its devices.
  const isUnreachable = computed(() => isSystem && object.storedValueAt('state.status') === 0).get();
  // A controller has nothing to show among the programmes.
  const isFolder = list.kind === 'programs' && isSystem;
  return (
    <li className={styles.branch}>
      <ObjectLine
        object={object}
        isDimmed={isOffline}
        onPress={isFolder ? () => list.toggle(object) : onOpen}
        trailing={<FoldButton list={list} object={object} />}
      />
      <Below list={list} object={object}>
        {(objects) => (
          <ul className={styles.below}>
            {objects.map((one) => (
              <Branch key={one.id} list={list} object={one} isOffline={isOffline || isUnreachable} onOpen={onOpen} />
            ))}
          </ul>
        )}
      </Below>
    </li>
  );
});
