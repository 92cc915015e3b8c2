import { isJsonMap } from '../../json/json';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { currentCatalog } from '../catalog';
import { layOutSettings, type SettingsLayout, settingsLayout } from '../pageTabs';
import { settingsSections } from '../settings';

const ofCircuits = 'outsideSensors';

/** Whether a section's settings are stored in the object's circuits, which haven't loaded yet. */
export function isWaitingForCircuits(object: CloudObject, section: string): boolean {
  const sensors = object.storedValueAt('settings.temperature_sensors.outside');
  return section === ofCircuits && !!object.circuits?.isDelegating && !isJsonMap(sensors);
}

/** The layout of an object's settings on the tabs of its page. */
export function settingsLayoutOf(object: CloudObject): SettingsLayout {
  const catalog = currentCatalog();
  const { type } = object;
  if (!isWaitingForCircuits(object, ofCircuits)) return catalog.view(type, settingsLayout);
  const sections = catalog.view(type, settingsSections).filter(({ id }) => id !== ofCircuits);
  return layOutSettings(catalog.config(type) ?? {}, sections, catalogText);
}
