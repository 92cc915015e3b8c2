import { observer } from 'mobx-react-lite';
import { UnrenderedLines, ObjectLine } from '../../controls/ObjectLine';
import { ObjectLines } from '../../controls/ObjectLines';
import { logLine } from '../../core/log/logLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import { ReorderList } from '../../ui/lists/ReorderList';
import { useBack, useNavigator } from '../../ui/navigation/page';
import type { AccountList } from './accountList';
import { Below, foldOf, indentOf, isUnreachable } from './branch';
import styles from './lists.module.css';

const gripWidth = 44;

/** The tree while the user reorders it. */
export const OrderedTree = observer(function OrderedTree({ list }: { list: AccountList }) {
  useBack(() => list.reorder(false));
  return (
    <ObjectLines>
      <div className={styles.card}>
        <Level list={list} objects={list.tree!.items} />
      </div>
    </ObjectLines>
  );
});

interface LevelProps {
  list: AccountList;
  parent?: CloudObject;
  objects: readonly CloudObject[];
  depth?: number;
  isOffline?: boolean;
}

const Level = observer(function Level({ list, parent, objects, depth = 0, isOffline = false }: LevelProps) {
  const navigator = useNavigator();
  const move = async (id: number, followers: number[]) => {
    try {
      await list.move(parent, id, followers);
    } catch (failure) {
      logLine(`Order of ${id} not saved: ${failure}`);
      const close = { id: 'close', label: translate('Close') };
      await showAlert(navigator, { title: catalogText('app.orderNotSaved'), actions: [close] });
    }
  };
  const items = objects.map((object) => ({
    id: object.id,
    label: object.name,
    content: (
      <ObjectLine
        object={object}
        isDimmed={isOffline}
        fold={foldOf(list, object)}
        besideWidth={gripWidth + indentOf(depth)}
      />
    ),
    below: (
      <Below list={list} object={object}>
        {(children) => (
          <div className={styles.below}>
            <Level
              list={list}
              parent={object}
              objects={children}
              depth={depth + 1}
              isOffline={isOffline || isUnreachable(object)}
            />
          </div>
        )}
      </Below>
    ),
  }));
  return (
    <>
      <UnrenderedLines objects={objects} besideOf={() => gripWidth + indentOf(depth)} />
      <ReorderList items={items} onOrder={(ids, id) => void move(id, ids.slice(ids.indexOf(id) + 1))} />
    </>
  );
});
