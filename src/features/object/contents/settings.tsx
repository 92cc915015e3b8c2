import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { SettingSections } from '../../../controls/ObjectSettings';
import { visibleGroups } from '../../../controls/visibleGroups';
import { buderusKind } from '../../../core/catalog/binding/buderus/modules';
import { settingsLayoutOf } from '../../../core/catalog/binding/layout';
import { currentCatalog } from '../../../core/catalog/catalog';
import type { SectionTab } from '../../../core/catalog/pageTabs';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { Segments } from '../../../ui/choices/Segments';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import { ModuleSettings } from './buderus/ModuleSettings';
import styles from './settings.module.css';
import { AttentionSwitch } from './settings/AttentionSwitch';
import { StoredSettings } from './settings/StoredSettings';

/** The views of a tab that have contents, with their sections. Empty if there is no choice between several. */
function viewsOf(object: CloudObject, { sections, views }: SectionTab) {
  const filledSections = sections.filter((section) => visibleGroups(object, section).length > 0);
  const filledViews = views.filter(({ sectionIds }) => filledSections.some(({ id }) => sectionIds.includes(id)));
  if (filledViews.length < 2) return [];
  return filledViews.map(({ id: viewId, caption, sectionIds }) => ({
    id: viewId,
    caption,
    sections: sectionIds.flatMap((wanted) => sections.find(({ id }) => id === wanted) ?? []),
  }));
}

/** The settings of one tab, with a switcher if the catalog defines several views. */
export default observer(function Settings({ object, tab }: TabProps) {
  const [chosenView, setChosenView] = useState<string>();
  if (!object.areSettingsLoaded) return <Skeleton kind="settings" rows={4} />;
  if (!currentCatalog().types.has(object.type)) return <StoredSettings object={object} />;

  const layout = settingsLayoutOf(object);
  const sectionTab = tab.source && layout.sectionTabs.find(({ id }) => id === tab.id);
  const views = sectionTab ? viewsOf(object, sectionTab) : [];
  const view = views.find(({ id }) => id === chosenView) ?? views[0];
  const appTabSections = tab.id === 'modes' ? layout.modeSections : layout.otherSections;
  const sections = view?.sections ?? sectionTab?.sections ?? appTabSections;
  const isMainTab = tab.id === 'settings' && !tab.source;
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
      <SettingSections object={object} sections={sections}>
        {isMainTab && buderusKind(object.type) && <ModuleSettings object={object} />}
        {isMainTab && <AttentionSwitch object={object} />}
      </SettingSections>
    </div>
  );
});
