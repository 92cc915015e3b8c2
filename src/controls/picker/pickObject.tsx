import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import { ObjectRows } from '../ObjectRows';
import styles from './pickObject.module.css';

export interface ObjectQuestion {
  kind?: 'devices' | 'programs';
  /** Which objects the cloud offers. */
  filters?: JsonMap;
  chosen?: readonly CloudObject[];
  isMultiple?: boolean;
}

const PickerPage = observer(function PickerPage(props: ObjectQuestion & { close: (objects?: CloudObject[]) => void }) {
  const { kind = 'devices', filters = {}, chosen = [], isMultiple, close } = props;
  const { lists } = useHub();
  const { access } = useApp();
  const list = useHolder(() => {
    const candidates = lists.candidates(kind, filters);
    return { candidates, open: () => void candidates.refresh(), close: () => candidates.close() };
  }).candidates;
  const [marked, setMarked] = useState(() => new Map(chosen.map((object) => [object.id, object])));

  const press = (object: CloudObject) => {
    if (!isMultiple) return close([object]);
    const next = new Map(marked);
    if (!next.delete(object.id)) next.set(object.id, object);
    setMarked(next);
  };
  // Whoever names types means devices on a controller, not the controller.
  const offered = list.items.filter((object) => !('types' in filters && object.isSystem));
  const save = isMultiple && (
    <Button
      kind="text"
      label={translate('Save')}
      isDisabled={marked.size === 0}
      onPress={() => close([...marked.values()])}
      id="picker.save"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate(kind === 'programs' ? 'Programms' : 'Devices')} action={save} />}>
      <div className={styles.list}>
        {offered.length > 0 && (
          <ObjectRows
            objects={offered}
            isChosen={isMultiple ? (object) => marked.has(object.id) : undefined}
            onPress={press}
          />
        )}
        {list.failure ? (
          <EmptyState
            icon="alert"
            title={access.failureText(list.failure)}
            action={{ label: translate('Retry'), onPress: () => void list.reload() }}
          />
        ) : (
          (list.isLoading || list.isLoadingMore) && <Skeleton kind="list" />
        )}
        {list.isLoaded && !list.hasMore && offered.length === 0 && (
          <EmptyState icon="search" title={translate('Nothing to choose')} />
        )}
        {list.hasMore && !list.isLoading && <ReachedEnd key={list.items.length} onReach={() => void list.loadMore()} />}
      </div>
    </PageFrame>
  );
});

/** Lets the user choose one object, or several; undefined when he leaves without a choice. */
export function pickObject(navigator: AppNavigator, question: ObjectQuestion): Promise<CloudObject[] | undefined> {
  return navigator.push(PickerPage, question);
}
