import { autorun, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import SearchButton from '../../controls/SearchButton';
import { prepareObjectPage } from '../../controls/showObject';
import { visitObject } from '../../controls/visit';
import { objectStatus } from '../../core/catalog/binding/status';
import type { ListKind } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { SearchField } from '../../ui/fields/SearchField';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useDoubleTapGuard, useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { Skeleton } from '../../ui/states/Skeleton';
import { AccountList } from './accountList';
import { AddButton } from './AddButton';
import { EmptyList } from './EmptyList';
import { FlatList } from './FlatList';
import { HealthButton } from './HealthButton';
import styles from './lists.module.css';
import type { Address } from './listState';
import { ListTools } from './ListTools';
import { OrderedTree } from './OrderedTree';
import { SelectionHead } from './SelectionHead';
import { Tree } from './Tree';

interface ListPageProps {
  kind: ListKind;
  /** The query of the tab's address. */
  query: Address;
}

/** The account's devices, or its programmes. */
export function ListPage({ kind, query }: ListPageProps) {
  const [opened, setOpened] = useState({ query, count: 0 });
  // Each new address with a query resets the list.
  if (query !== opened.query && Object.keys(query).length) setOpened({ query, count: opened.count + 1 });
  return <ListView key={opened.count} kind={kind} query={opened.query} />;
}

const ListView = observer(function ListView({ kind, query }: ListPageProps) {
  const hub = useHub();
  const { settings } = useApp();
  const navigator = useNavigator();
  const list = useHolder(() => new AccountList(kind, hub, settings, query));
  // The buttons for the selection and for the order give way to rows and other buttons.
  useDoubleTapGuard(list.selection.isOn || list.isReordering);
  useEffect(prepareObjectPage, []);
  // Keeps the list's state in the address, for a reload.
  useEffect(() => autorun(() => navigator.saveQuery(`/${kind}`, list.currentAddress)), [navigator, kind, list]);
  return (
    <PageFrame>
      <PullToRefresh onRefresh={() => list.refresh()}>
        <Head list={list} />
        {!list.isReordering && !list.selection.isOn && (
          <>
            <div className={styles.search}>
              <SearchField
                initialText={list.state.search}
                onSubmit={(search) => list.change({ search })}
                id="lists.search.field"
              />
            </div>
            <ListTools list={list} />
          </>
        )}
        <Body list={list} />
      </PullToRefresh>
    </PageFrame>
  );
});

interface PartProps {
  list: AccountList;
}

const Body = observer(function Body({ list }: PartProps) {
  const { access } = useApp();
  const { source } = list;
  const retry = () => void source.reload();
  if (!source.isLoaded) {
    if (!source.failure) return <Skeleton kind="list" />;
    return (
      <EmptyState
        icon="alert"
        title={catalogText('app.listFailed')}
        hint={access.failureText(source.failure)}
        onRetry={retry}
        retryLabel={translate('AccessLoadRetry')}
      />
    );
  }
  return (
    <>
      <ProgressLine isBusy={source.isLoading} />
      {/* Shown above outdated rows. If only further rows are missing, `PageEnd` shows the error at the end. */}
      {!source.hasMore && !!source.failure && (
        <div className={styles.failure}>
          <ErrorBox
            text={access.failureText(source.failure)}
            onRetry={retry}
            retryLabel={translate('AccessLoadRetry')}
          />
        </div>
      )}
      {source.items.length || source.hasMore ? (
        <Rows list={list} />
      ) : source.isLoading ? (
        <Skeleton kind="list" />
      ) : (
        <EmptyList list={list} />
      )}
    </>
  );
});

const Rows = observer(function Rows({ list }: PartProps) {
  const { app, hub, navigator } = useServices();
  const open = useCallback(
    (object: CloudObject) => void visitObject({ app, hub, navigator }, object),
    [app, hub, navigator],
  );
  const { flatList, isReordering, selection } = list;
  if (flatList) return <FlatList list={flatList} selection={selection} onOpen={open} />;
  return isReordering ? <OrderedTree list={list} /> : <Tree list={list} onOpen={open} />;
});

const Head = observer(function Head({ list }: PartProps) {
  const { kind, isReordering, source, selection } = list;
  if (selection.isOn) return <SelectionHead list={list} />;
  const title = translate(kind === 'devices' ? 'Devices' : 'Programms');
  const doneButton = (
    <Button
      kind="text"
      label={translate('Done')}
      onPress={() => list.reorder(false)}
      className={styles.done}
      id="lists.reorder.done"
    />
  );
  return (
    <LargeTitle
      title={isReordering ? translate('lists.order') : title}
      subtitle={<Summary list={list} />}
      trailing={
        isReordering ? (
          doneButton
        ) : (
          <>
            <SearchButton id="lists.search" />
            <AddButton kind={kind} />
            {kind === 'devices' && <HealthButton />}
          </>
        )
      }
    >
      <OfflineNote isShown={source.isLost} />
    </LargeTitle>
  );
});

/** The number of objects, or of controllers and offline ones. */
const Summary = observer(function Summary({ list: { flatList, source } }: PartProps) {
  const { items, isLoaded } = source;
  if (isLoaded && flatList) return translate('lists.loaded', items.length);
  // A device or programme is at the top, too, if it is shared without its controller.
  const systems = items.filter(({ isSystem }) => isSystem);
  // Reserves the line for the numbers. The account can have controllers that the tree doesn't show.
  if (!isLoaded || !systems.length) return '\u00a0';
  const isOffline = (system: CloudObject) => objectStatus(system).name === 'noConnection';
  const offline = computed(() => systems.filter(isOffline).length);
  return translate('lists.systemsLoaded', systems.length, offline.get());
});
