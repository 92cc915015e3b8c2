import type { Axis, AxisKind, MonitoringTable } from '../../core/lists/tables';
import { translate } from '../../core/texts/translate';
import { askText } from '../../ui/dialogs/askText';
import { showActions } from '../../ui/dialogs/showActions';
import type { AppNavigator } from '../../ui/navigation/navigator';

export function askForName(navigator: AppNavigator, title: string, value = ''): Promise<string | undefined> {
  return askText(navigator, { title, value, save: translate('Apply'), id: 'monitoring.dialog' });
}

/** Renames or removes a column or row, or inserts one beside it. */
export async function editAxis(
  navigator: AppNavigator,
  table: MonitoringTable,
  kind: AxisKind,
  axis: Axis,
): Promise<void> {
  const isColumn = kind === 'columns';
  const action = (name: string, label: string) => ({ id: `monitoring.axis.${name}`, label });
  const actionId = await showActions(navigator, {
    title: axis.name,
    actions: [
      action('rename', translate('Rename')),
      action('before', translate(isColumn ? 'Monitoring-insert-left' : 'Monitoring-insert-above')),
      action('after', translate(isColumn ? 'Monitoring-insert-right' : 'Monitoring-insert-below')),
      { ...action('delete', translate('Remove')), isDestructive: true },
    ],
    cancelLabel: translate('Cancel'),
    cancelId: 'monitoring.axis.cancel',
  });
  switch (actionId?.split('.').at(-1)) {
    case 'rename': {
      const name = await askForName(navigator, translate('Rename'), axis.name);
      if (name) await table.rename(kind, axis, name);
      return;
    }
    case 'before':
      return table.insert(kind, table.orderOf(kind, axis));
    case 'after':
      return table.insert(kind, table.orderOf(kind, axis) + 1);
    case 'delete':
      return table.remove(kind, axis);
  }
}
