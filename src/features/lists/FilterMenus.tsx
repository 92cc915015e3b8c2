import { observer } from 'mobx-react-lite';
import { controllerNames } from '../../core/catalog/binding/facts';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import { isJsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { filterLabel } from '../../core/lists/filterLabels';
import type { FilterSource } from '../../core/lists/filters';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { TickMenu, type TickSection } from '../../ui/choices/TickMenu';
import type { AccountList } from './accountList';
import { filterIcon, groupIcon } from './filterIcons';

/** The catalog's groups of states, limited to those in the list. */
function groupsOf(filters: FilterSource) {
  const presentStatuses = filters.valuesOf('statuses');
  const groups = catalogIfLoaded()?.stateGroups ?? [];
  return groups
    .map(({ id, codes }) => {
      const values = codes.map(String).filter((code) => presentStatuses.includes(code));
      return { id, values, isOn: values.every((value) => filters.isSelected('statuses', value)) };
    })
    .filter(({ values }) => values.length > 0);
}

/** Filters by whole groups of states. */
export const GroupMenu = observer(function GroupMenu({ list: { filters } }: { list: AccountList }) {
  const sections = (): TickSection[] => {
    const ticks = groupsOf(filters).map(({ id, values, isOn }) => ({
      id: `lists.groups.${id}`,
      label: catalogText(`app.stateGroup_${id}`),
      subtitle: [...new Set(values.map((value) => filterLabel('statuses', value, filters.names)))].join(' · '),
      icon: groupIcon(id),
      isOn,
      onPress: () => filters.select('statuses', values, !isOn),
    }));
    return ticks.length ? [{ title: translate('lists.groups'), ticks }] : [];
  };
  return (
    <TickMenu
      id="lists.groups"
      label={translate('lists.groups')}
      icon="qci-filter-status"
      isActive={groupsOf(filters).some(({ isOn }) => isOn)}
      sections={sections}
      empty={translate('lists.noGroups')}
    />
  );
});

const sectionTitles: Readonly<Record<string, () => string>> = {
  systems: () => translate('systems'),
  categories: () => translate('lists.types'),
  types: () => translate('lists.types'),
  statuses: () => translate('statuses'),
  connections: () => translate('connections'),
};

/** Filters by single values: types, states, connections and, in a flat list, controllers. */
export const FilterMenu = observer(function FilterMenu({ list }: { list: AccountList }) {
  const { filters, state } = list;
  const systemStates = useHub().lists.systemStates(list.kind);
  const sectionNames = Object.keys(filters.options).filter((name) => {
    const count = filters.valuesOf(name).length;
    return name === 'systems' ? state.isFlat && count > 1 : count > 0;
  });
  const countOf = (name: string, value: string) => {
    const counts = filters.options[name];
    return isJsonMap(counts) ? readJsonPath([value], counts, 'integer') : undefined;
  };
  const reset = {
    id: 'lists.filters.clear',
    label: translate('Reset'),
    icon: 'qelvo-icon-rotate',
    onPress: () => filters.clear([...filters.selection.keys()].filter((name) => state.isFlat || name !== 'systems')),
  };
  const labelOf = (name: string, value: string) =>
    (name === 'systems' && controllerNames(systemStates.controllers).get(Number(value))) ||
    filterLabel(name, value, filters.names);
  const sections = (): TickSection[] => [
    { title: translate('lists.filters'), ticks: [reset] },
    ...sectionNames.map((name) => ({
      title: sectionTitles[name]?.() ?? name,
      ticks: filters.valuesOf(name).map((value) => {
        const isOn = filters.isSelected(name, value);
        return {
          id: `lists.filters.${name}.${value}`,
          label: labelOf(name, value),
          count: countOf(name, value),
          icon: filterIcon(filters, name, value),
          isOn,
          onPress: () => filters.select(name, [value], !isOn),
        };
      }),
    })),
  ];
  return (
    <TickMenu
      id="lists.filters"
      label={translate('lists.filters')}
      icon="qci-sliders"
      isActive={sectionNames.some((name) => filters.selection.get(name)?.size)}
      sections={sections}
    />
  );
});
