import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { FilterForm } from '../../ui/choices/FilterForm';
import type { FilterGroup } from '../../ui/choices/filters';
import { SheetFrame } from '../../ui/frames/SheetFrame';
import type { NotificationLists } from './notificationLists';

interface NotificationFiltersProps {
  lists: NotificationLists;
  close: () => void;
}

/** Of which objects the user wants to see notifications. The list follows at once. */
export default observer(function NotificationFilters({ lists, close }: NotificationFiltersProps) {
  const { filters, systems } = lists;
  const pages = { hasMore: systems.hasMore, loadMore: () => void systems.loadMore() };
  const groups = filters.choices.map(({ name, isEnabled, cases }, at): FilterGroup => {
    const isOfSystems = at === filters.choices.length - 1;
    return {
      title: name,
      isEnabled,
      cases: cases.map((one) => ({ title: one.name, isOn: one.value === 1 })),
      ...(isOfSystems && { pages }),
    };
  });
  const change = (changed: readonly FilterGroup[]) =>
    runInAction(() =>
      changed.forEach(({ isEnabled, cases }, group) => {
        if (isEnabled !== groups[group]!.isEnabled) filters.enable(group, isEnabled);
        cases.forEach(({ isOn }, place) => {
          if (isOn !== groups[group]!.cases[place]!.isOn) filters.choose(group, place, isOn);
        });
      }),
    );
  return (
    <SheetFrame
      title={translate('Filters')}
      onCancel={close}
      footer={
        <Button
          kind="plain"
          label={translate('Reset')}
          onPress={() => lists.clearFilters()}
          id="notifications.filters.reset"
        />
      }
    >
      <FilterForm groups={groups} onChange={change} />
    </SheetFrame>
  );
});
