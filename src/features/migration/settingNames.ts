import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';

/** The names of settings in the catalog's texts, by path. */
const catalogNames: Readonly<Record<string, string>> = {
  'customization.color.9': 'contactClosedStatusColor',
  'customization.color.10': 'contactOpenStatusColor',
  'customization.unit': 'unit',
  'settings.measurements.4': 'readingsAt4mA',
  'settings.measurements.20': 'readingsAt20mA',
  'settings.notifications.min': 'lowerThreshold',
  'settings.notifications.max': 'upperThreshold',
  'settings.global.mode': 'controlType',
  'settings.global.duration': 'retentionDuration',
  'settings.network.gsm.phone': 'cellPhoneNumber',
  'settings.notifications.email.enabled': 'notificationsOnEmail',
  'settings.notifications.email.online': 'notificationOnline',
  'settings.notifications.email.offline': 'notificationOffline',
};

/** The names of settings in the app's own texts, by path. */
const appNames: Readonly<Record<string, string>> = {
  name: 'name',
  'settings.rotate.enabled': 'rotate',
  'settings.rotate.angle': 'rotate',
  'dashboard.boiler': 'boiler',
  'settings.system_connection.online.email': 'emailOnline',
  'settings.system_connection.offline.email': 'emailOffline',
};

/** The translated name of a setting; "—" if the app doesn't know it. */
export function settingName(path = ''): string {
  if (/^settings\.users\.\d\.name$/.test(path)) return translate('ze2Cloud.field.contact');
  if (Object.hasOwn(appNames, path)) return translate(`ze2Cloud.field.${appNames[path]}`);
  return Object.hasOwn(catalogNames, path) ? catalogText(`settings.list.${catalogNames[path]}`) : '—';
}
