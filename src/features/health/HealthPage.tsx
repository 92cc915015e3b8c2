import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { showObject } from '../../controls/showObject';
import { type HealthEntry, HealthSource } from '../../core/lists/health';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Spinner } from '../../ui/basics/Spinner';
import { Chips } from '../../ui/choices/Chips';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { ReachedEnd } from '../../ui/lists/ReachedEnd';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import styles from './health.module.css';
import { HealthCard } from './HealthCard';

const filters = [
  { name: 'all', label: 'app.healthAll', holds: () => true },
  { name: 'offline', label: 'app.attentionOffline', holds: ({ isOffline }: HealthEntry) => isOffline },
  { name: 'weak', label: 'app.healthWeak', holds: ({ isWeak }: HealthEntry) => isWeak },
  { name: 'battery', label: 'app.healthBattery', holds: ({ isBatteryLow }: HealthEntry) => isBatteryLow },
];

/** How many cards are rendered at a time. */
const cardsPerStep = 40;

/** Devices with a bad connection or a low battery, worst first. */
export default observer(function HealthPage() {
  const { access } = useApp();
  const { lists } = useHub();
  const navigator = useNavigator();
  const healthSource = useHolder(() => new HealthSource(lists.feeds));
  const [filter, setFilter] = useState(filters[0]!);
  const [drawnCount, setDrawnCount] = useState(cardsPerStep);
  const openObject = useCallback((object: CloudObject) => void showObject(navigator, object), [navigator]);
  const { problems, failure, isLoaded } = healthSource;
  const shownProblems = problems.filter(filter.holds);

  const body = () => {
    if (failure)
      return (
        <EmptyState
          icon="alert"
          title={catalogText('app.listFailed')}
          hint={access.failureText(failure)}
          onRetry={() => void healthSource.reload()}
          retryLabel={catalogText('app.retry')}
          retryId="health.retry"
        />
      );
    if (!isLoaded)
      return (
        <div className={styles.middle}>
          <Spinner label={translate('Loading')} />
        </div>
      );
    if (!shownProblems.length)
      return (
        <p className={styles.middle}>
          {catalogText(filter.name === 'all' ? 'app.healthNoProblems' : 'app.healthEmpty')}
        </p>
      );
    return (
      <>
        <div className={styles.cards}>
          {shownProblems.slice(0, drawnCount).map((entry) => (
            <HealthCard key={entry.object.id} entry={entry} onPress={openObject} />
          ))}
        </div>
        {shownProblems.length > drawnCount && (
          <ReachedEnd key={drawnCount} onReach={() => setDrawnCount(drawnCount + cardsPerStep)} />
        )}
      </>
    );
  };
  return (
    <PageFrame
      bar={
        <div className={styles.bar}>
          <TitleBar title={catalogText('app.healthTitle')} />
        </div>
      }
    >
      <PullToRefresh onRefresh={() => healthSource.reload()}>
        <OfflineNote isShown={healthSource.isLost} />
        <div className={styles.filters}>
          <Chips
            chips={filters.map((one) => ({
              id: `health.filter.${one.name}`,
              // A zero would say that there are no problems.
              label: catalogText(one.label) + (isLoaded ? `  ${problems.filter(one.holds).length}` : ''),
              isSelected: one === filter,
              onPress: () => {
                setFilter(one);
                setDrawnCount(cardsPerStep);
              },
            }))}
          />
        </div>
        {body()}
      </PullToRefresh>
    </PageFrame>
  );
});
