import { registerPlugin } from '@capacitor/core';

interface StatisticsPlugin {
  metricaEvent(params: { map: { error: string } }): Promise<void>;
}

const shell = registerPlugin<StatisticsPlugin>('qelvo/statistics');

/** Does nothing in a shell without this plug-in. */
export function countOnPhone(message: string, email?: string): void {
  const error = `{user_login: ${email || '--'}, message: ${message}, moreInfo: ${message}}`;
  shell.metricaEvent({ map: { error } }).catch(() => undefined);
}
