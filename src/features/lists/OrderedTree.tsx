import { observer } from 'mobx-react-lite';
import { useState } from 'react';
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
  /** The order that the user has made, until the cloud has accepted all moves. */
  const [newOrder, setNewOrder] = useState<readonly number[]>([]);
  const move = async (ids: readonly number[], id: number) => {
    setNewOrder(ids);
    try {
      await list
        .move(parent, id, ids.slice(ids.indexOf(id) + 1))
        .finally(() => setNewOrder((latestOrder) => (latestOrder === ids ? [] : latestOrder)));
    } catch (failure) {
      logLine(`Order of ${id} not saved: ${failure}`);
      const close = { id: 'close', label: translate('Close') };
      await showAlert(navigator, { title: catalogText('app.orderNotSaved'), actions: [close] });
    }
  };
  const places = new Map(newOrder.map((id, at) => [id, at]));
  const placeOf = ({ id }: CloudObject) => places.get(id) ?? -1;
  const orderedObjects = objects.toSorted((one, other) => placeOf(one) - placeOf(other));
  const items = orderedObjects.map((object) => ({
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
      <ReorderList items={items} onOrder={(ids, id) => void move(ids, id)} />
    </>
  );
});
