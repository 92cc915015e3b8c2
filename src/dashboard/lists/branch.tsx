import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { runningCatalog } from '../../core/catalog/catalog';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Icon } from '../../ui/icons/Icon';
import { ProgressLine } from '../../ui/states/ProgressLine';
import type { AccountList } from './accountList';
import styles from './lists.module.css';

interface BranchPartProps {
  list: AccountList;
  object: CloudObject;
}

/** Shows and hides what lies below an object, if its type can hold others. */
export const FoldButton = observer(function FoldButton({ list, object }: BranchPartProps) {
  const { id } = object;
  const canHold = computed(() => runningCatalog()?.config(object.type)?.tree === true).get();
  if (!canHold) return null;
  const isOpen = list.tree!.openIds.has(id);
  return (
    <Pressable
      className={styles.fold!}
      aria-label={translate(isOpen ? 'Fold: {}' : 'Unfold: {}', object.name)}
      aria-expanded={isOpen}
      onPress={() => list.toggle(object)}
      data-testid={`object.${id}.expand`}
    >
      <Icon name="forward" size={21} />
    </Pressable>
  );
});

/** What lies below an open object, or how its loading goes. */
export const Below = observer(function Below(
  props: BranchPartProps & { children: (objects: readonly CloudObject[]) => ReactNode },
) {
  const { list, object, children } = props;
  const { access } = useApp();
  const tree = list.tree!;
  // Computed, so that an event of the object doesn't draw all that lies below it.
  const found = computed(() => tree.childrenOf(object)).get();
  const { state, error } = computed(() => tree.branchOf(object)).get() ?? {};
  // Until all has come, what was there stays as it was.
  const [shown, show] = useState<readonly CloudObject[]>([]);
  if (state === 'loaded' && found !== shown && found.length + shown.length > 0) show(found);

  if (!tree.openIds.has(object.id)) return null;
  if (shown.length) return children(shown);
  if (state === 'failed')
    return (
      <div className={styles.note} role="alert">
        {access.failureText(error)}
        <Button kind="text" label={translate('AccessLoadRetry')} onPress={() => void tree.open(object)} />
      </div>
    );
  return state === 'loaded' ? <p className={styles.note}>{translate('lists.empty')}</p> : <ProgressLine isBusy />;
});
