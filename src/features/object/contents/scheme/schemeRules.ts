import { statusColour } from '../../../../controls/tones';
import { numberAt } from '../../../../core/catalog/binding/metrics';
import type { Json } from '../../../../core/json/json';
import { offMode } from '../../../../core/model/workingModes';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { readableNumber } from '../../../../core/texts/readableNumber';
import { hasText, translate } from '../../../../core/texts/translate';
import { mixed } from '../../../../ui/theme/colours';

/** "state.status" of a circuit that is switched off. */
const switchedOff = 51;

export const isOff = (value: Json | undefined): boolean => value === false || value === 0;

export const isSwitchedOff = (object: CloudObject): boolean =>
  numberAt(object, 'state.status') === switchedOff ||
  numberAt(object, 'dashboard.mode.current') === offMode ||
  isOff(object.valueAt('settings.global.enabled'));

export const acceptsRequests = (object: CloudObject): boolean => !isOff(object.valueAt('settings.global.heat_request'));

export function formatTemperature(value: number | undefined): string {
  if (value === undefined) return '—';
  return `${readableNumber(value.toFixed(Number.isInteger(value) ? 0 : 1).replace('-', '−'))}°`;
}

export function formatCorrection(value: number): string {
  return `${value > 0 ? '+' : ''}${formatTemperature(value)}`;
}

/** From the warning colour at 30 °C to the danger colour at 80 °C. */
export function heatColour(temperature: number | undefined, isDark: boolean): string {
  if (temperature === undefined) return 'var(--soft)';
  const [warm, hot] = (['warning', 'danger'] as const).map((tone) => statusColour({ tone }, 'page', isDark));
  return mixed(hot!, warm!, Math.min(Math.max((temperature - 30) / 50, 0), 1));
}

/** The catalog's text, or else the app's, with each "{name}" replaced by its value. */
export function schemeText(key: string, values: Readonly<Record<string, string>> = {}): string {
  const textInCatalog = catalogText(key);
  const text = textInCatalog === key && hasText(key) ? translate(key) : textInCatalog;
  return text.replace(/\{(\w+)\}/g, (place, name: string) => (Object.hasOwn(values, name) ? values[name]! : place));
}
