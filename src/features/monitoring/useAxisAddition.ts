import { showFailure } from '../../controls/showFailure';
import type { AxisKind, MonitoringTable } from '../../core/lists/tables';
import { useApp } from '../../ui/appContext';
import { useTaskRunner } from '../../ui/useTaskRunner';

/** Adds a row or a column at the end. On a slow connection, a second tap doesn't add another one. */
export function useAxisAddition(table: MonitoringTable) {
  const { notices } = useApp();
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure));
  return { isAdding: isBusy, add: (kind: AxisKind) => void run(() => table.insert(kind)) };
}
