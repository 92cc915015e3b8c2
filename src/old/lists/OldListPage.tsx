import { compareStructural } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { TabStrip } from '../../controls/old/TabStrip';
import { rowKey } from '../../core/lists/old/oldObjectList';
import { controllerTitles } from '../../core/model/old/controllerNames';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { SearchField } from '../../ui/fields/SearchField';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { Icon } from '../../ui/icons/Icon';
import { LongRows } from '../../ui/lists/LongRows';
import { PageEnd } from '../../ui/lists/PageEnd';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder, useNavigator, usePage } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { Skeleton } from '../../ui/states/Skeleton';
import { ListedRecord } from './ListedRecord';
import { ListView, type OldKind } from './listView';
import styles from './oldLists.module.css';

const FilterSheet = lazy(() => import('../../ui/choices/FilterSheet'));
const SortSheet = lazy(() => import('./SortSheet'));
const SerialNumberPage = lazy(() => import('../devices/adding/SerialNumberPage'));

const pollInterval = 10_000;

interface OldListPageProps {
  kind: OldKind;
  /** Shown beside the title. */
  action?: ReactNode;
}

/** The devices or programmes of an account in the old cabinet. */
export const OldListPage = observer(function OldListPage({ kind, action }: OldListPageProps) {
  const app = useApp();
  const hub = useHub();
  const view = useHolder(() => new ListView(kind, app, hub));
  const { list, items, controllers } = view;
  const { failure, hasMore } = list;
  const refresh = useRefresh(list, () => view.reload());
  const { isTop } = usePage();
  const { foreground } = app;
  const rows = useRef<HTMLDivElement>(null);
  const showFirst = () => rows.current?.closest('main')!.scrollTo(0, 0);
  // The old cabinet has to be polled; at once when a page above is closed, since it may have changed something.
  useEffect(
    () =>
      foreground.poll(pollInterval, () => {
        if (!list.isLoading) void view.reload();
      }),
    [view, list, foreground, isTop],
  );
  return (
    <PageFrame>
      <PullToRefresh onRefresh={refresh}>
        <LargeTitle
          title={translate(kind === 'devices' ? 'Devices' : 'Programms')}
          trailing={
            <>
              <Tools view={view} onChange={showFirst} />
              {action}
            </>
          }
        >
          <OfflineNote isShown={list.isLost} />
          <Systems view={view} onChange={showFirst} />
          <div className={styles.search}>
            <SearchField
              onChange={(text) => {
                view.setSearch(text);
                showFirst();
              }}
              id="lists.search.field"
            />
          </div>
        </LargeTitle>
        {items.length > 0 && (
          <div ref={rows} className={styles.rows}>
            <Section look="card">
              {/* Rows of programmes are kept, since the row of a reference fetches the programme that it stands for. */}
              <LongRows items={items} dropsFar={kind === 'devices'}>
                {(holder) => (
                  <ListedRecord
                    key={rowKey(holder.record)}
                    holder={holder}
                    siblings={items}
                    controllers={controllers}
                  />
                )}
              </LongRows>
            </Section>
          </div>
        )}
        {!failure && !list.isLoaded && <Skeleton kind="list" />}
        {list.isLoaded && !hasMore && !items.length && <EmptyList view={view} />}
        <PageEnd list={list} />
      </PullToRefresh>
    </PageFrame>
  );
});

interface PartProps {
  view: ListView;
}
interface ToolsProps extends PartProps {
  /** Called when the user has sorted or filtered the list. */
  onChange: () => void;
}

const Tools = observer(function Tools({ view, onChange }: ToolsProps) {
  const navigator = useNavigator();
  const changeFilters = async () => {
    const { filters } = view;
    const { groups } = filters;
    await navigator.sheet(FilterSheet, { filters });
    if (!compareStructural(filters.groups, groups)) onChange();
  };
  return (
    <>
      <Button
        kind="round"
        icon="qelvo-icon-filter"
        label={translate('lists.filters')}
        isSelected={view.filters.isFiltered}
        onPress={() => void changeFilters()}
        id="lists.filters"
      />
      <Button
        kind="round"
        icon="qci-sort-ascending"
        label={translate('lists.sort')}
        onPress={() => void navigator.sheet(SortSheet, { view, onSort: onChange })}
        id="lists.sort"
      />
    </>
  );
});

/** Lets the user filter the list by a controller. */
const Systems = observer(function Systems({ view, onChange }: ToolsProps) {
  const { filters } = view;
  const { systemChoices, system, systems } = filters;
  if (!systemChoices.length) return null;
  const titles = { all: translate('All systems'), foreign: translate('Foreign systems') };
  const names = controllerTitles(systems);
  return (
    <TabStrip
      label={translate('Systems')}
      tabs={systemChoices.map((choice) => ({
        key: choice,
        title:
          typeof choice === 'string'
            ? titles[choice]
            : (names[systems.findIndex(({ systemId }) => systemId === choice)] ?? String(choice)),
      }))}
      selected={system}
      onSelect={(choice) => {
        filters.showSystem(choice);
        onChange();
      }}
      id="lists.system"
    />
  );
});

/** Says why no row is shown: the search or the filters hide them all, or the account has none. */
const EmptyList = observer(function EmptyList({ view }: PartProps) {
  const navigator = useNavigator();
  if (view.list.items.length) {
    const reset = { label: translate('lists.showAll'), onPress: () => view.filters.reset(), id: 'lists.showAll' };
    const title = translate(view.search ? 'Nothing found' : 'lists.empty');
    const action = view.filters.isFiltered && !view.search ? reset : undefined;
    return <EmptyState icon="search" title={title} action={action} />;
  }
  const text = view.kind === 'devices' ? translate('lists.empty') : translate('lists.noProgrammes');
  return (
    <div className={styles.empty}>
      <Icon name="assets/icons/sadrobot.svg" size={45} />
      <h2>{view.hasNoSystem ? translate('no_system_hint') : text}</h2>
      <Button
        kind="text"
        icon="plus"
        label={translate('Add system')}
        onPress={() => void navigator.push(SerialNumberPage, {})}
        id="lists.empty.addSystem"
      />
    </div>
  );
});
