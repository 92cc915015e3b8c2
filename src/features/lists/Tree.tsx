import { observer } from 'mobx-react-lite';
import { UnrenderedLines } from '../../controls/ObjectLine';
import { ObjectLines } from '../../controls/ObjectLines';
import type { CloudObject } from '../../core/objects/cloudObject';
import { LongRows } from '../../ui/lists/LongRows';
import type { AccountList } from './accountList';
import { Below, FoldButton, foldOf, indentOf, isUnreachable } from './branch';
import { ListedLine } from './ListedLine';
import styles from './lists.module.css';

interface TreeProps {
  list: AccountList;
  onOpen: (object: CloudObject) => void;
}

/** The controllers, each with its devices or programmes below it. */
export const Tree = observer(function Tree(props: TreeProps) {
  return (
    <ObjectLines>
      <ul className={styles.card}>
        <Level {...props} objects={props.list.tree!.items} depth={0} />
      </ul>
    </ObjectLines>
  );
});

interface LevelProps extends TreeProps {
  objects: readonly CloudObject[];
  depth: number;
  isOffline?: boolean;
}

function Level({ objects, ...props }: LevelProps) {
  const besideOf = (object: CloudObject) => indentOf(props.depth) + (foldOf(props.list, object) ? 44 : 0);
  return (
    <>
      <UnrenderedLines objects={objects} besideOf={besideOf} />
      <LongRows items={objects}>
        {(object, at) => (
          <li key={object.id} className={styles.branch} aria-posinset={at + 1} aria-setsize={objects.length}>
            <Branch {...props} object={object} />
          </li>
        )}
      </LongRows>
    </>
  );
}

interface BranchProps extends Omit<LevelProps, 'objects'> {
  object: CloudObject;
}

const Branch = observer(function Branch({ object, ...props }: BranchProps) {
  const { list, depth, isOffline = false, onOpen } = props;
  const isBelowOffline = isOffline || isUnreachable(object);
  // In the list of programmes, a tap on a controller only folds or unfolds it.
  const isFolder = list.kind === 'programs' && object.isSystem;
  const fold = foldOf(list, object);
  return (
    <>
      <ListedLine
        selection={list.selection}
        object={object}
        isDimmed={isOffline}
        onPress={isFolder ? () => list.toggle(object) : onOpen}
        fold={fold}
        besideWidth={indentOf(depth)}
        trailing={fold && <FoldButton fold={fold} object={object} />}
      />
      <Below list={list} object={object}>
        {(objects) => (
          <ul className={styles.below}>
            <Level {...props} objects={objects} depth={depth + 1} isOffline={isBelowOffline} />
          </ul>
        )}
      </Below>
    </>
  );
});
