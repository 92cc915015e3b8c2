import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
import type { ObjectRecord } from './records/objectRecord';

export function uptimeText({ json }: ObjectRecord): string {
  const uptime = readJsonPath(['state', 'uptime'], json, 'integer');
  if (uptime === undefined) return '--';
  return translate('device.uptime', Math.floor(uptime / 3600), Math.floor(uptime / 60) % 60, uptime % 60);
}
