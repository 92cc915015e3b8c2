import { observer } from 'mobx-react-lite';
import type { CatalogSection } from '../core/catalog/settings';
import type { CloudObject } from '../core/objects/cloudObject';
import { Section } from '../ui/rows/Section';
import type { SettingHelpers } from './kinds/kind';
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
