import { isKind } from '../../../core/model/old/kinds';
import type { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';
import { hasSerialNumber } from './system';

const wifiPoints = ['network', 'internet', 'router', 'signal'];
const gsmPoints = ['tariff', 'call', 'balance', 'data', 'imei', 'cloud', 'sms'];

/** What to check when a controller doesn't reach the cloud by Wi-Fi. */
export const wifiHelp = (): Help => ({
  title: translate('Нет WI-FI? Проверьте:'),
  points: wifiPoints.map((point) => translate(`controller.wifi.${point}`)),
});

/** What to check when a controller doesn't reach the cloud by GSM. */
const gsmHelp = (version: '3.2' | '3.3'): Help => ({
  title: translate('Нет связи? Проверьте:'),
  points: gsmPoints.map((point) => translate(`controller.gsm.${point}`, version)),
});

export const gsmRowHelp = (system: SystemRecord): Help =>
  gsmHelp(isKind(system, 'system14723') || isKind(system, 'system14725') ? '3.3' : '3.2');

/** The help for the first link that has failed on an offline controller, if any has. */
export function offlineHelp(system: SystemRecord): Help | undefined {
  const isDown = (type: 'wifi' | 'gsm') => system.mayUse(type) && system.connectionBy(type).isOnline === false;
  if (isDown('wifi')) return wifiHelp();
  return isDown('gsm') ? gsmHelp(hasSerialNumber(system) ? '3.3' : '3.2') : undefined;
}
