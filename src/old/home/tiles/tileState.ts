import { degrees } from '../../../controls/old/degrees';
import { readJsonPath } from '../../../core/json/read';
import type { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';

export type TileItem =
  | { kind: 'reading'; value: string; label: string }
  | { kind: 'flame'; icon: string; isLit: boolean }
  /** Icons for what the boiler is doing. */
  | { kind: 'boiler' }
  | { kind: 'warning'; text: string; help?: Help }
  | { kind: 'text'; text: string };

/** The content of a heating programme's tile. */
export interface TileState {
  /** Whether the programme's modes are beside the lines. */
  hasModes: boolean;
  /** From top to bottom. Empty lines aren't shown. */
  lines: readonly (readonly TileItem[])[];
}

export const withModes = (...lines: TileState['lines']): TileState => ({ hasModes: true, lines });
export const withoutModes = (...lines: TileState['lines']): TileState => ({ hasModes: false, lines });

export const reading = (value: number | undefined, label: string, none = '--'): TileItem => ({
  kind: 'reading',
  value: degrees(value) ?? none,
  label: translate(label),
});

const flames = { boiler: 'assets/icons/flame.svg', programme: 'assets/icons/prog/icon_prog_flame.svg' };

export const flame = (icon: keyof typeof flames, isLit: boolean): TileItem => ({
  kind: 'flame',
  icon: flames[icon],
  isLit,
});

/** The reasons why a programme can't work, with the translation key of each title. */
const troubles = {
  notSetUp: 'Не настроена',
  relayLost: 'Реле не на связи',
  relayAndSensorLost: 'Реле не на связи',
  relayEmergency: 'Об аварийном режиме',
  manual: 'О ручном режиме',
  adapterLost: 'Адаптер не на связи',
  adapterAndSensorLost: 'Адаптер не на связи',
  noBoiler: 'Нет котла',
  noBoilerNorSensor: 'Нет котла',
  noSensor: 'Аварийный режим',
  noSensors: 'Аварийный режим',
} as const;
export type Trouble = keyof typeof troubles;

export function warning(trouble: Trouble, ...texts: string[]): TileItem {
  const title = translate(troubles[trouble]);
  const text = texts.length ? texts.map((key) => translate(key)).join('\n') : title;
  return { kind: 'warning', text, help: { title, text: translate(`trouble.${trouble}`) } };
}

export function boilerFault({ errorCode = '', errorDetails }: BoilerAdapterRecord): TileItem {
  const title = `${translate('Ошибка котла: ')}${errorCode}`;
  const text = errorDetails?.replace(/<br\s*\/?>/gi, '\n') || translate('trouble.boilerFault');
  return { kind: 'warning', text: title, help: { title, text } };
}

type AdapterLink = 'lost' | 'fault' | 'noBoiler' | 'fine';

/** The states of a boiler's adapter that aren't fine, by the code in "lk.state". */
const linkTroubles: Readonly<Record<number, AdapterLink>> = { 11: 'noBoiler', 254: 'fault', 255: 'lost' };

export const adapterLink = ({ json }: BoilerAdapterRecord): AdapterLink =>
  linkTroubles[readJsonPath(['lk', 'state'], json, 'integer') ?? -1] ?? 'fine';
