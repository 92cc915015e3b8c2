import { observer } from 'mobx-react-lite';
import { showFailure } from '../../controls/showFailure';
import type { MonitoringTable } from '../../core/lists/tables';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { type MenuEntry, PopupMenu } from '../../ui/choices/PopupMenu';
import { SizeSlider } from '../../ui/choices/SizeSlider';
import { showAlert } from '../../ui/dialogs/showAlert';
import { useNavigator } from '../../ui/navigation/page';
import { askForName } from './editAxis';
import { type Monitoring, scaleLimits } from './monitoring';

interface TableMenuProps {
  monitoring: Monitoring;
  /** Opens the full-screen view; left out in that view itself. */
  onFullScreen?: () => void;
}

/** The menu that selects, creates, renames and deletes tables, and sets the size of cells. */
export const TableMenu = observer(function TableMenu({ monitoring, onFullScreen }: TableMenuProps) {
  const { notices } = useApp();
  const navigator = useNavigator();
  const { tables, table } = monitoring;
  const run = (work: () => Promise<void>) => () =>
    void work().catch((failure: unknown) => showFailure(notices, failure));

  const create = async () => {
    const name = await askForName(navigator, translate('Monitoring-create-table'));
    if (name) await tables.create(name);
  };
  const rename = async ({ id, name: oldName }: MonitoringTable) => {
    const name = await askForName(navigator, translate('Monitoring-rename-table'), oldName);
    if (name) await tables.rename(id, name);
  };
  const remove = async (shownTable: MonitoringTable) => {
    const pickedId = await showAlert(navigator, {
      title: translate('Monitoring-delete-table'),
      text: translate('Monitoring-delete-table-confirm'),
      actions: [
        { id: 'monitoring.confirm.cancel', label: translate('Cancel') },
        { id: 'monitoring.confirm.delete', label: translate('Remove'), isDestructive: true },
      ],
    });
    if (pickedId === 'monitoring.confirm.delete') await monitoring.delete(shownTable);
  };

  const tableEntries: MenuEntry[] = tables.items.map(({ id, name }) => ({
    id: `monitoring.table.${id}`,
    label: name,
    isSelected: id === table?.id,
    onPress: () => monitoring.show(id),
  }));
  const loadMoreEntry: MenuEntry = {
    id: 'monitoring.table.more',
    label: translate('Load more'),
    isDisabled: tables.isLoadingMore,
    staysOpen: true,
    onPress: run(async () => {
      await (tables.failure ? tables.retry() : tables.loadMore());
      if (tables.failure) throw tables.failure;
    }),
  };
  const action = (name: string, label: string, icon: string, work: () => Promise<void>): MenuEntry => ({
    id: `monitoring.table.${name}`,
    label,
    icon,
    onPress: run(work),
  });
  const editEntries = [action('create', translate('Monitoring-create-table'), 'plus', create)];
  if (table)
    editEntries.push(
      action('rename', translate('Monitoring-rename-table'), 'Pencil', () => rename(table)),
      action('delete', translate('Monitoring-delete-table'), 'qelvo-icon-trash-can', () => remove(table)),
    );
  const fullScreenEntry: MenuEntry = {
    id: 'monitoring.fullscreen',
    label: translate('Monitoring-fullscreen'),
    icon: 'assets/icons/fullScreen.svg',
    onPress: () => onFullScreen?.(),
  };
  return (
    <PopupMenu
      label={translate('Monitoring')}
      button={{
        kind: 'round',
        icon: 'assets/icons/more.svg',
        label: translate('Monitoring'),
        id: 'monitoring.menuButton',
      }}
      groups={[
        tables.hasMore ? [...tableEntries, loadMoreEntry] : tableEntries,
        editEntries,
        onFullScreen ? [fullScreenEntry] : [],
      ]}
      below={<ScaleRow monitoring={monitoring} />}
    />
  );
});

const ScaleRow = observer(function ScaleRow({ monitoring }: { monitoring: Monitoring }) {
  return (
    <SizeSlider
      label={translate('monitoring.size')}
      {...scaleLimits}
      step={0.01}
      value={monitoring.scale}
      onChange={(scale) => monitoring.setScale(scale)}
      id="monitoring.scaleSlider"
    />
  );
});
