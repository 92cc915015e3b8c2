import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ObjectSettings } from '../../../controls/ObjectSettings';
import { visibleGroups } from '../../../controls/visibleGroups';
import { buderusKind } from '../../../core/catalog/binding/buderus/modules';
import { settingsLayoutOf } from '../../../core/catalog/binding/layout';
import { currentCatalog } from '../../../core/catalog/catalog';
import { Segments } from '../../../ui/choices/Segments';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import { ModuleSettings } from './buderus/ModuleSettings';
import styles from './settings.module.css';
import { AttentionSwitch } from './settings/AttentionSwitch';
import { StoredSettings } from './settings/StoredSettings';

/** The settings of one tab, with a switcher if the catalog defines several views. */
export default observer(function Settings({ object, tab }: TabProps) {
  const [chosenView, setChosenView] = useState<string>();
  if (!object.areSettingsLoaded) return <Skeleton kind="settings" rows={4} />;
  if (!currentCatalog().types.has(object.type)) return <StoredSettings object={object} />;

  const layout = settingsLayoutOf(object);
  const sectionTab = tab.source && layout.sectionTabs.find(({ id }) => id === tab.id);
  const sections = sectionTab?.sections ?? (tab.id === 'modes' ? layout.modeSections : layout.otherSections);
  const filledIds = sections.filter((section) => visibleGroups(object, section).length > 0).map(({ id }) => id);
  const views = sectionTab?.views.filter(({ sectionIds }) => sectionIds.some((id) => filledIds.includes(id))) ?? [];
  const view = views.length > 1 ? (views.find(({ id }) => id === chosenView) ?? views[0]) : undefined;
  const shownSections = view
    ? view.sectionIds.flatMap((id) => sections.find((section) => section.id === id) ?? [])
    : sections;
  return (
    <div className={styles.settings}>
      {view && (
        <div className={styles.views}>
          <Segments
            label={tab.title}
            options={views.map(({ id, caption }) => ({ value: id, label: caption }))}
            value={view.id}
            onChange={setChosenView}
            id="object.settings.view"
          />
        </div>
      )}
      {shownSections.map((section) => (
        <ObjectSettings key={section.id} object={object} section={section} />
      ))}
      {tab.id === 'settings' && !tab.source && buderusKind(object.type) && <ModuleSettings object={object} />}
      {tab.id === 'settings' && !tab.source && <AttentionSwitch object={object} />}
    </div>
  );
});
