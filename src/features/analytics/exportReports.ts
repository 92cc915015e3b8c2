import type { TaskRunner } from '../../core/taskRunner';
import { catalogText } from '../../core/texts/catalogTexts';
import { showActions } from '../../ui/dialogs/showActions';
import type { Services } from '../../ui/services';

const formats = ['pdf', 'docx', 'xlsx'];

/** Saves reports as one file, in a format that the user picks. */
export async function exportReports(
  { app: { newCabinet, platform }, navigator }: Services,
  work: TaskRunner,
  ids: readonly number[],
): Promise<void> {
  const format = await showActions(navigator, {
    title: catalogText('controllers.analyticsTemplate.exportFormat'),
    actions: formats.map((id) => ({ id, label: id.toUpperCase() })),
    cancelLabel: catalogText('global.cancel'),
  });
  if (!format) return;
  await work.run(async () => {
    const query = { ids: ids.join(','), format };
    const options = { quiet: true };
    const { bytes, fileName } = await newCabinet.download('analytics/reports/download', query, options);
    await platform.saveFile(new File([bytes], fileName ?? `reports.${format}`));
  });
}
