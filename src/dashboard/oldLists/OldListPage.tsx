import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { OldObjectList } from '../../core/lists/oldObjectList';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import { ListedRecord } from './ListedRecord';

interface OldListPageProps {
  kind: 'devices' | 'programmes';
  /** Stands beside the title. */
  action?: ReactNode;
}

/** The devices or programmes of an account in the old cabinet. */
export const OldListPage = observer(function OldListPage({ kind, action }: OldListPageProps) {
  const { oldCabinet, access } = useApp();
  const { objects, removal } = useHub();
  const { list } = useHolder(() => {
    const list = new OldObjectList({ oldCabinet, objects }, kind);
    const stopListening = removal.onDeleted((id) => list.drop([id]));
    return {
      list,
      open: () => void list.refresh(),
      close: () => {
        stopListening();
        list.close();
      },
    };
  });
  const { items, failure, hasMore } = list;
  return (
    <PageFrame>
      <PullToRefresh onRefresh={() => list.reload()}>
        <LargeTitle title={translate(kind === 'devices' ? 'Devices' : 'Programms')} trailing={action} />
        {items.length > 0 && (
          <Section look="card">
            {items.map((holder) => (
              <ListedRecord key={holder.id} holder={holder} siblings={items} />
            ))}
          </Section>
        )}
        {!!failure && (
          <EmptyState
            icon="alert"
            title={access.failureText(failure)}
            action={{ label: translate('Retry'), onPress: () => void list.retry() }}
          />
        )}
        {!failure && !list.isLoaded && <Skeleton kind="list" />}
        {list.isLoaded && !hasMore && !items.length && (
          <EmptyState
            icon="assets/icons/sadrobot.svg"
            title={translate('lists.empty')}
            hint={translate('no_system_hint')}
          />
        )}
        {hasMore && !failure && !list.isLoading && (
          <ReachedEnd key={items.length} onReach={() => void list.loadMore()} />
        )}
      </PullToRefresh>
    </PageFrame>
  );
});
