import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';

/** What the catalog calls the settings, by their paths. */
const inCatalog: Readonly<Record<string, string>> = {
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

/** Those for which the app has words of its own. */
const inApp: Readonly<Record<string, string>> = {
  name: 'name',
  'settings.rotate.enabled': 'rotate',
  'settings.rotate.angle': 'rotate',
  'dashboard.boiler': 'boiler',
  'settings.system_connection.online.email': 'emailOnline',
  'settings.system_connection.offline.email': 'emailOffline',
};

/** The setting in words; "—" for one that the app doesn't know. */
export function settingName(path = ''): string {
  if (/^settings\.users\.\d\.name$/.test(path)) return translate('ze2Cloud.field.contact');
  if (Object.hasOwn(inApp, path)) return translate(`ze2Cloud.field.${inApp[path]}`);
  return Object.hasOwn(inCatalog, path) ? catalogText(`settings.list.${inCatalog[path]}`) : '—';
}
