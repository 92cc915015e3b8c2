import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { UnrenderedLines } from '../../controls/ObjectLine';
import { ObjectLines } from '../../controls/ObjectLines';
import type { ObjectList } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Spinner } from '../../ui/basics/Spinner';
import { LongRows } from '../../ui/lists/LongRows';
import { PageEnd } from '../../ui/lists/PageEnd';
import type { Selection } from '../../ui/lists/selection';
import { ListedLine } from './ListedLine';
import styles from './lists.module.css';

interface FlatListProps {
  list: ObjectList;
  selection: Selection<CloudObject>;
  onOpen: (object: CloudObject) => void;
}

/** One row for each object. More are loaded before the user reaches the end. */
export const FlatList = observer(function FlatList({ list, selection, onOpen }: FlatListProps) {
  const { items, hasMore, isLoadingMore } = list;
  const states = useHub().lists.systemStates(list.kind);
  return (
    <>
      <ObjectLines systems={() => states.controllers}>
        <ul className={styles.card}>
          <UnrenderedLines objects={items} />
          <LongRows items={items} dropsFar>
            {(object, at) => (
              <li key={object.id} className={styles.row} aria-posinset={at + 1} aria-setsize={items.length}>
                <FlatRow kind={list.kind} object={object} selection={selection} onOpen={onOpen} />
              </li>
            )}
          </LongRows>
        </ul>
      </ObjectLines>
      {isLoadingMore ? (
        <p className={styles.loading}>
          <Spinner />
          {translate('Loading...')}
        </p>
      ) : (
        hasMore && <PageEnd list={list} retryLabel={translate('AccessLoadRetry')} />
      )}
    </>
  );
});

interface FlatRowProps extends Pick<ObjectList, 'kind'>, Omit<FlatListProps, 'list'> {
  object: CloudObject;
}

const FlatRow = observer(function FlatRow({ kind, object, selection, onOpen }: FlatRowProps) {
  const states = useHub().lists.systemStates(kind);
  // Computed, so that an update of the controller doesn't redraw all its devices.
  const isOffline = computed(() => states.isOffline(object)).get();
  return <ListedLine selection={selection} object={object} isDimmed={isOffline} onPress={onOpen} />;
});
