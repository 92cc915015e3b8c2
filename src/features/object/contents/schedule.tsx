/*
 * Finds the schedule among the object's settings in the catalog, then shows its setting row above
 * a picture of the week.
 */
import { observer } from 'mobx-react-lite';
import { SettingRow } from '../../../controls/SettingRow';
import { currentCatalog } from '../../../core/catalog/catalog';
import { settingsSections } from '../../../core/catalog/settings';
import { Section } from '../../../ui/rows/Section';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import { Week } from './schedule/Week';

/** The weekly schedule of an object, and its editor. */
export default observer(function Schedule({ object }: TabProps) {
  const sections = currentCatalog().view(object.type, settingsSections);
  // Hidden sections are skipped, so a schedule in one of them is not found.
  const entries = sections.flatMap(({ groups, isHidden }) => (isHidden ? [] : groups.flat()));
  const entry = entries.find(({ control }) => control.kind === 'schedule');
  if (!object.areSettingsLoaded) return <Skeleton kind="settings" rows={1} />;
  // Covers a type without a schedule, and narrows the control to the kind that Week accepts.
  if (entry?.control.kind !== 'schedule') return null;
  return (
    <Section look="card">
      <SettingRow object={object} entry={entry} />
      <Week object={object} control={entry.control} />
    </Section>
  );
});
