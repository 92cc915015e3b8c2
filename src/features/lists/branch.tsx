import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { type Fold, lineId } from '../../controls/ObjectLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { AnimatedHeight } from '../../ui/motion/AnimatedHeight';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { RetryButton } from '../../ui/states/RetryButton';
import { type AccountList, canHoldOthers } from './accountList';
import styles from './lists.module.css';

interface BelowProps {
  list: AccountList;
  object: CloudObject;
  children: (objects: readonly CloudObject[]) => ReactNode;
}

/** The indent in pixels, which stops growing at the third level. */
export const indentOf = (depth: number) => 30 * Math.min(depth, 3);

/** How to fold an object's branch; undefined if its type can't have one. */
export function foldOf(list: AccountList, object: CloudObject): Fold | undefined {
  if (!canHoldOthers(object)) return undefined;
  // Getters, so that only the views that read them are redrawn.
  return {
    get isOpen() {
      return list.tree!.openIds.has(object.id);
    },
    get label() {
      return translate(this.isOpen ? 'Fold: {}' : 'Unfold: {}', object.name);
    },
    toggle: () => list.toggle(object),
  };
}

/** Whether the object is an offline controller. Computed, so that other updates don't redraw all its devices. */
export const isUnreachable = (object: CloudObject): boolean =>
  computed(() => object.isSystem && object.isSystemOffline).get();

export const FoldButton = observer(function FoldButton({ fold, object }: { fold: Fold; object: CloudObject }) {
  const { label, isOpen, toggle } = fold;
  return (
    <Pressable
      className={styles.fold!}
      aria-label={label}
      aria-expanded={isOpen}
      onPress={toggle}
      data-testid={`${lineId(object)}.expand`}
    >
      <Icon name="forward" size={21} />
    </Pressable>
  );
});

/** The branch below an object, while it is open. */
export const Below = observer(function Below(props: BelowProps) {
  const { list, object } = props;
  const isOpen = list.tree!.openIds.has(object.id);
  if (!isOpen && !foldOf(list, object)) return null;
  return <AnimatedHeight duration={250}>{isOpen && <BranchObjects {...props} />}</AnimatedHeight>;
});

/** The objects of an open branch, or their loading state. */
const BranchObjects = observer(function BranchObjects(props: BelowProps) {
  const { list, object, children } = props;
  const { access } = useApp();
  const tree = list.tree!;
  // Computed, so that an update of the object doesn't redraw its whole branch.
  const loadedObjects = computed(() => tree.childrenOf(object)).get();
  const { state, error } = computed(() => tree.branchOf(object)).get() ?? {};
  // Keeps the old rows until the branch has loaded completely.
  const [shownObjects, setShownObjects] = useState<readonly CloudObject[]>([]);
  if (state === 'loaded' && loadedObjects !== shownObjects && loadedObjects.length + shownObjects.length > 0)
    setShownObjects(loadedObjects);

  if (shownObjects.length) return children(shownObjects);
  if (state === 'failed')
    return (
      <div className={styles.note} role="alert">
        {access.failureText(error)}
        <RetryButton kind="text" label={translate('AccessLoadRetry')} onRetry={() => void tree.unfold(object)} />
      </div>
    );
  if (state !== 'loaded') return <ProgressLine isBusy />;
  // With a search or a filter, an empty branch means that only its parent matches.
  return <p className={styles.note}>{translate(list.canReorder ? 'lists.empty' : 'lists.nothingElse')}</p>;
});
