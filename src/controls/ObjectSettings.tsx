import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import type { CatalogSection } from '../core/catalog/settings';
import type { CloudObject } from '../core/objects/cloudObject';
import { Section } from '../ui/rows/Section';
import { Skeleton } from '../ui/states/Skeleton';
import type { SettingHelpers } from './kinds/kind';
import { viewOf } from './kinds/kinds';
import { SettingRow } from './SettingRow';
import styles from './settings.module.css';
import { visibleGroups } from './visibleGroups';

interface ObjectSettingsProps extends SettingHelpers {
  object: CloudObject;
  section: CatalogSection;
}

/** One section of an object's settings, with a card for each group. */
export const ObjectSettings = observer(function ObjectSettings({ object, section, ...helpers }: ObjectSettingsProps) {
  const { caption, isHidden } = section;
  if (isHidden) return null;
  return (
    <div className={styles.section}>
      {visibleGroups(object, section).map((entries, at) => (
        <Section key={entries[0]!.control.id} look="card" title={at === 0 ? caption : undefined}>
          {entries.map((entry) => (
            <SettingRow key={`${object.id}.${entry.control.id}`} object={object} entry={entry} {...helpers} />
          ))}
        </Section>
      ))}
    </div>
  );
});

interface SettingSectionsProps {
  object: CloudObject;
  sections: readonly CatalogSection[];
  children?: ReactNode;
}

/** Sections of an object's settings, and the children below them. Drawn once the code of all rows is here: none moves. */
export const SettingSections = observer(function SettingSections({ object, sections, children }: SettingSectionsProps) {
  const [isWaiting, setWaiting] = useState(() => loadRows(object, sections).length > 0);
  useEffect(() => {
    // A row whose code can't be loaded tells why.
    if (isWaiting) void Promise.allSettled(loadRows(object, sections)).then(() => setWaiting(false));
  }, [isWaiting, object, sections]);
  if (isWaiting) return <Skeleton kind="settings" rows={4} />;
  return (
    <>
      {sections.map((section) => (
        <ObjectSettings key={section.id} object={object} section={section} />
      ))}
      {children}
    </>
  );
});

/** Loads the code of the sections' rows, as far as it isn't here. */
function loadRows(object: CloudObject, sections: readonly CatalogSection[]): Promise<void>[] {
  const entries = sections.flatMap((section) => visibleGroups(object, section).flat());
  return entries.flatMap(({ control }) => viewOf(control).load() ?? []);
}
