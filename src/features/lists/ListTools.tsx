import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Chips } from '../../ui/choices/Chips';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import type { AccountList } from './accountList';
import { FilterMenu, GroupMenu } from './FilterMenus';
import styles from './lists.module.css';
import { type Mark, nextOrder } from './listState';

interface ListToolsProps {
  list: AccountList;
}

/** The controls that filter, group and sort the list. */
export const ListTools = observer(function ListTools({ list }: ListToolsProps) {
  const { isFlat, mark } = list.state;
  const chip = (chipMark: Mark, label: string) => ({
    id: `lists.quick.${chipMark}`,
    label,
    isSelected: mark === chipMark,
    onPress: () => list.change({ mark: mark === chipMark ? undefined : chipMark }),
  });
  return (
    <>
      <div className={styles.marks}>
        <Chips
          chips={[
            {
              id: 'lists.quick.all',
              label: translate('lists.all'),
              isSelected: !mark,
              onPress: () => list.change({ mark: undefined }),
            },
            chip('attention', translate('Requires attention')),
            chip('hidden', translate('Hidden')),
            chip('favorite', translate('Favorites')),
          ]}
        />
        <Button
          kind="round"
          icon={isFlat ? 'qci-hierarchy-list' : 'qci-flat-list'}
          label={translate(isFlat ? 'lists.bySystems' : 'Flat list')}
          onPress={() => list.toggleView()}
          className={styles.view}
          id="lists.view.toggle"
        />
      </div>
      <div className={styles.tools}>
        {isFlat ? (
          <SortMenu list={list} />
        ) : (
          <Button
            kind="round"
            icon="qci-list-reorder-toggle"
            label={translate('Change order')}
            isDisabled={!list.canReorder}
            onPress={() => list.reorder(true)}
            id="lists.reorder"
          />
        )}
        <GroupMenu list={list} />
        <FilterMenu list={list} />
      </div>
    </>
  );
});

const SortMenu = observer(function SortMenu({ list }: ListToolsProps) {
  const { order } = list.state;
  const entry = (label: string, by?: 'name' | 'connection') => {
    const isSelected = order?.by === by;
    const arrow = order && isSelected ? (order.isDescending ? ' ↓' : ' ↑') : '';
    return {
      id: `lists.sort.${by ?? 'default'}`,
      label: label + arrow,
      isSelected,
      onPress: () => list.change({ order: nextOrder(order, by) }),
    };
  };
  const entries = [entry(translate('lists.sortDefault')), entry(translate('lists.sortName'), 'name')];
  if (list.kind === 'devices') entries.push(entry(translate('lists.sortConnection'), 'connection'));
  return (
    <PopupMenu
      button={{
        kind: 'round',
        icon: order?.isDescending ? 'qci-sort-descending' : 'qci-sort-ascending',
        label: translate('lists.sort'),
        isSelected: !!order,
        id: 'lists.sort.trigger',
      }}
      label={translate('lists.sort')}
      groups={[entries]}
    />
  );
});
