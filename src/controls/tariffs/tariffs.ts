import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { clockText } from '../../core/texts/dateText';

/** An energy price and its hours of the day, in seconds from midnight; the end is exclusive. */
export interface Tariff {
  name: string;
  price: number;
  start: number;
  end: number;
}

export const maxTariffs = 3;
const highestPrice = 9_999_999.9;
const day = 86_400;

export function readTariffs(value: Json | undefined): Tariff[] {
  const items: readonly Json[] = Array.isArray(value) ? value : [];
  return items
    .filter(isJsonMap)
    .flatMap(({ name, price, raraz: start, end }) =>
      typeof price === 'number' && typeof start === 'number' && typeof end === 'number'
        ? { name: typeof name === 'string' ? name : '', price, start: Math.trunc(start), end: Math.trunc(end) }
        : [],
    );
}

export const writeTariffs = (tariffs: readonly Tariff[]): JsonMap[] =>
  tariffs.map(({ name, price, start, end }) => ({ name: name.trim(), price, raraz: start, end }));

const isTime = (seconds: number) => seconds >= 0 && seconds < day;

function isComplete({ name, price, start, end }: Tariff): boolean {
  const hasPrice = Number.isFinite(price) && price >= 0 && price <= highestPrice;
  return name.trim() !== '' && hasPrice && isTime(start) && isTime(end);
}

/** The text key of a problem, if any. Tariffs must cover the day without gaps and overlaps. */
export function tariffsProblem(tariffs: readonly Tariff[]): string | undefined {
  if (!tariffs.length) return 'Tariffs empty';
  if (tariffs.length > maxTariffs) return 'Tariffs limit';
  if (!tariffs.every(isComplete)) return 'Tariff fields invalid';
  if (new Set(tariffs.map(({ start }) => start)).size < tariffs.length) return 'Tariffs same start';
  const spans = tariffs
    .flatMap(({ start, end }): [number, number][] => {
      if (start === end) return [[0, day]];
      return start < end ? [[start, end]] : [[start, day], ...(end > 0 ? [[0, end] as [number, number]] : [])];
    })
    .toSorted(([one], [other]) => one - other);
  if (spans[0]![0] > 0 || spans.at(-1)![1] < day) return 'Tariffs gap';
  for (const [at, [start]] of spans.entries()) {
    const end = at ? spans[at - 1]![1] : 0;
    if (end !== start) return end < start ? 'Tariffs gap' : 'Tariffs overlap';
  }
  return undefined;
}

/** A tariff as typed texts. */
export interface TypedTariff {
  /** Identifies the row while others are added or removed. */
  key: number;
  name: string;
  price: string;
  start: string;
  end: string;
}

const writeTime = (seconds: number) =>
  clockText({ hour: Math.floor(seconds / 3600), minute: Math.floor((seconds % 3600) / 60) });

function readTime(text: string): number {
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})$/.exec(text.trim()) ?? [];
  return Number(hours) < 24 && Number(minutes) < 60 ? Number(hours) * 3600 + Number(minutes) * 60 : -1;
}

export const toTypedTariff = ({ name, price, start, end }: Tariff, key: number): TypedTariff => ({
  key,
  name,
  price: price.toFixed(4),
  start: writeTime(start),
  end: writeTime(end),
});

export function readTypedTariff({ name, price, start, end }: TypedTariff): Tariff {
  const number = price.trim().replaceAll(',', '.');
  return { name, price: number ? Number(number) : Number.NaN, start: readTime(start), end: readTime(end) };
}
