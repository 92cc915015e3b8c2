import { observer } from 'mobx-react-lite';
import { SettingRow } from '../../../controls/SettingRow';
import { currentCatalog } from '../../../core/catalog/catalog';
import { settingsLayout } from '../../../core/catalog/settings';
import { Section } from '../../../ui/rows/Section';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';

/** The week of an object that follows a schedule. */
export default observer(function Schedule({ object, tab }: TabProps) {
  const { schedule } = currentCatalog().view(object.type, settingsLayout);
  if (!object.areSettingsLoaded) return <Skeleton kind="settings" rows={1} />;
  if (!schedule) return null;
  return (
    <Section look="card">
      <SettingRow object={object} entry={{ control: schedule, caption: tab.title, conditions: [], requires: [] }} />
    </Section>
  );
});
