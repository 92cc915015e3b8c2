import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ObjectLines } from '../../controls/ObjectLines';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { AccountList } from './accountList';
import { Below, FoldButton, foldOf, indentOf } from './branch';
import { ListedLine } from './ListedLine';
import styles from './lists.module.css';

interface TreeProps {
  list: AccountList;
  onOpen: (object: CloudObject) => void;
}

/** The systems, each with its devices or programmes below it. */
export const Tree = observer(function Tree({ list, onOpen }: TreeProps) {
  return (
    <ObjectLines>
      <ul className={styles.card}>
        {list.tree!.items.map((system) => (
          <Branch key={system.id} list={list} object={system} depth={0} onOpen={onOpen} />
        ))}
      </ul>
    </ObjectLines>
  );
});

interface BranchProps extends TreeProps {
  object: CloudObject;
  depth: number;
  isOffline?: boolean;
}

const Branch = observer(function Branch(props: BranchProps) {
  const { list, object, depth, isOffline = false, onOpen } = props;
  const { isSystem } = object;
  // Computed, so that an event of the system doesn't draw all its devices.
  const isUnreachable = computed(() => isSystem && object.storedValueAt('state.status') === 0).get();
  // A controller has nothing to show among the programmes.
  const isFolder = list.kind === 'programs' && isSystem;
  const fold = foldOf(list, object);
  return (
    <li className={styles.branch}>
      <ListedLine
        selection={list.selection}
        object={object}
        isDimmed={isOffline}
        onPress={isFolder ? () => list.toggle(object) : onOpen}
        fold={fold}
        beside={indentOf(depth)}
        trailing={fold && <FoldButton fold={fold} object={object} />}
      />
      <Below list={list} object={object}>
        {(objects) => (
          <ul className={styles.below}>
            {objects.map((one) => (
              <Branch
                key={one.id}
                list={list}
                object={one}
                depth={depth + 1}
                isOffline={isOffline || isUnreachable}
                onOpen={onOpen}
              />
            ))}
          </ul>
        )}
      </Below>
    </li>
  );
});
