import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import MigrationChips from '../../controls/migration/MigrationChips';
import { useMigration } from '../../controls/migration/useMigration';
import type { MonitoringTable } from '../../core/lists/tables';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useLandscape } from '../../ui/frames/useLandscape';
import { Icon } from '../../ui/icons/Icon';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { Monitoring } from './monitoring';
import styles from './monitoring.module.css';
import { TableGrid } from './TableGrid';
import { TableMenu } from './TableMenu';
import { useAxisAddition } from './useAxisAddition';

/** The user's tables, with the live states of objects in their cells. */
export default observer(function MonitoringPage() {
  const { lists } = useHub();
  const navigator = useNavigator();
  const monitoring = useHolder(() => new Monitoring(lists));
  const migration = useMigration('monitoring', () => void monitoring.tables.reload());
  return (
    <TableView
      monitoring={monitoring}
      action={
        <>
          {migration && <MigrationChips migration={migration} id="monitoring" />}
          <TableMenu monitoring={monitoring} onFullScreen={() => void navigator.push(FullTable, { monitoring })} />
        </>
      }
    />
  );
});

/** The table in full screen, in landscape. */
const FullTable = observer(function FullTable({ monitoring, close }: { monitoring: Monitoring; close: () => void }) {
  useLandscape();
  const back = (
    <Button
      kind="round"
      icon="assets/icons/collapse.svg"
      label={translate('Back')}
      onPress={close}
      id="monitoring.exitFullscreen"
    />
  );
  return <TableView monitoring={monitoring} back={back} action={<TableMenu monitoring={monitoring} />} />;
});

interface TableViewProps {
  monitoring: Monitoring;
  back?: ReactNode;
  action: ReactNode;
}

const TableView = observer(function TableView({ monitoring, back, action }: TableViewProps) {
  const title = monitoring.name ?? translate('Monitoring');
  const bar = (
    <>
      <TitleBar title={title} leading={back} action={action} id="monitoring.title" />
      <OfflineNote isShown={monitoring.table?.isLost ?? false} />
    </>
  );
  return (
    <PageFrame isWide bar={bar}>
      <Content monitoring={monitoring} />
    </PageFrame>
  );
});

const Content = observer(function Content({ monitoring }: { monitoring: Monitoring }) {
  const { access } = useApp();
  const { tables, table, scale } = monitoring;
  const source = table ?? tables;
  if (source.isLoaded && table)
    return table.rows.length && table.columns.length ? (
      <TableGrid table={table} scale={scale} />
    ) : (
      <EmptyTable table={table} />
    );
  if (source.failure)
    return (
      <div className={styles.middle}>
        <EmptyState
          icon="alert"
          title={access.failureText(source.failure)}
          onRetry={() => void source.refresh()}
          retryId="monitoring.retry"
        />
      </div>
    );
  return (
    <div className={styles.middle} role="status">
      {table ? (
        <Spinner label={translate('Loading')} />
      ) : (
        <p>{translate(tables.isLoaded ? 'Monitoring-no-tables' : 'Loading...')}</p>
      )}
    </div>
  );
});

const EmptyTable = observer(function EmptyTable({ table }: { table: MonitoringTable }) {
  const { isAdding, add } = useAxisAddition(table);
  return (
    <div className={styles.middle}>
      <Icon name="qci-monitoring" size={48} />
      <p>{translate('Monitoring-empty-table')}</p>
      <div className={styles.buttons}>
        <Button
          kind="text"
          label={translate('Monitoring-add-column')}
          isDisabled={isAdding}
          onPress={() => add('columns')}
          id="monitoring.add-column"
        />
        <Button
          kind="text"
          label={translate('Monitoring-add-row')}
          isDisabled={isAdding}
          onPress={() => add('rows')}
          id="monitoring.add-row"
        />
      </div>
    </div>
  );
});
