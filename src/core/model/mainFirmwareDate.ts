import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** The build date of a controller's main firmware, sent as "Dec 2 2022". The current time if it can't be parsed. */
export function mainFirmwareDate(controller: JsonMap): Date {
  const text = readJsonPath(['info', 'info_vermain'], controller, 'text') ?? '';
  const [, month = '', date, year] = /^\s*([a-z]{3}) +(\d{1,2}) +(\d{4})\b/i.exec(text) ?? [];
  const index = months.indexOf(month);
  return index < 0 ? new Date() : new Date(Number(year), index, Number(date));
}
