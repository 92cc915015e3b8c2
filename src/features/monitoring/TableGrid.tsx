import { observer } from 'mobx-react-lite';
import { isControllerOffline } from '../../controls/isControllerOffline';
import { showFailure } from '../../controls/showFailure';
import { statusColour } from '../../controls/tones';
import { objectStatus, objectStatusText } from '../../core/catalog/binding/status';
import type { Axis, AxisKind, Cell, MonitoringTable } from '../../core/lists/tables';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import { useNavigator } from '../../ui/navigation/page';
import { editAxis } from './editAxis';
import { editCell } from './editCell';
import styles from './monitoring.module.css';
import { useAxisAddition } from './useAxisAddition';

interface TableGridProps {
  table: MonitoringTable;
  scale: number;
}

/** A table whose headers stay in view. Its buttons are plain ones for speed: there can be hundreds. */
export const TableGrid = observer(function TableGrid({ table, scale }: TableGridProps) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const { rows, columns } = table;
  const run = (work: Promise<void>) => void work.catch((failure: unknown) => showFailure(notices, failure));
  const { isAdding, add } = useAxisAddition(table);

  const header = (kind: AxisKind, axis: Axis, at: number) => (
    <button
      key={`${kind}${axis.id}`}
      type="button"
      className={styles[kind]}
      aria-label={axis.name || translate(kind === 'rows' ? 'monitoring.row' : 'monitoring.column', at + 1)}
      onClick={() => run(editAxis(navigator, table, kind, axis))}
      data-testid={`monitoring.${kind === 'rows' ? 'row' : 'column'}.${axis.id}`}
    >
      <span>{axis.name}</span>
    </button>
  );
  const addButton = (kind: AxisKind, label: string) => (
    <button
      type="button"
      className={`${styles[kind]} ${styles.add}`}
      aria-label={label}
      aria-disabled={isAdding}
      onClick={() => add(kind)}
      data-testid={kind === 'rows' ? 'monitoring.add-row' : 'monitoring.add-column'}
    >
      <Icon name="plus" size={16 * scale} />
    </button>
  );
  return (
    <div className={styles.scroller} data-sideways style={{ '--scale': scale, '--columns': columns.length + 2 }}>
      <div className={styles.grid}>
        <div className={styles.corner} />
        {columns.map((column, at) => header('columns', column, at))}
        {addButton('columns', translate('Monitoring-add-column'))}
        {rows.map((row, at) => [
          header('rows', row, at),
          ...columns.map((column) => {
            const cell = table.cellAt(row, column);
            const key = `${column.id}-${row.id}`;
            const edit = cell && (() => run(editCell(navigator, table, cell)));
            return <CellView key={key} cell={cell} onPress={edit} id={`monitoring.cell.${cell?.id ?? key}`} />;
          }),
        ])}
        {addButton('rows', translate('Monitoring-add-row'))}
      </div>
    </div>
  );
});

interface CellViewProps {
  /** Undefined if there is no cell at this row and column. */
  cell: Cell | undefined;
  onPress: (() => void) | undefined;
  id: string;
}

/** Redrawn alone when its object changes. */
const CellView = observer(function CellView({ cell, onPress, id }: CellViewProps) {
  const { theme } = useApp();
  const { object, text } = cell ?? {};
  const isFilled = Boolean(object || text);
  return (
    <button
      type="button"
      className={styles.cell}
      aria-label={isFilled ? undefined : translate('monitoring.emptyCell')}
      disabled={!onPress}
      onClick={onPress}
      data-filled={isFilled || undefined}
      data-stale={(object && isControllerOffline(object)) || undefined}
      data-testid={id}
    >
      {object ? (
        <>
          <small>{object.name}</small>
          <b style={{ color: statusColour(objectStatus(object), 'page', theme.isDark) }}>{objectStatusText(object)}</b>
        </>
      ) : (
        text && <span>{text}</span>
      )}
    </button>
  );
});
