import type { Json, JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { catalogText } from '../../core/texts/catalogTexts';
import { toDisplayTime } from '../../core/texts/displayTime';
import { readableNumber } from '../../core/texts/readableNumber';
import { timeText } from '../../ui/dates/timeText';
import { colourIn, compareTexts, idIn, nameIn, recordsIn } from './template';

/** The part of a report that lists show. Times are in milliseconds. */
export interface ReportHead {
  id: number;
  name: string;
  from?: number;
  to?: number;
  created?: number;
}

/** How long an object was in one zone. */
export interface ZoneShare {
  zone: number;
  label: string;
  /** Six hexadecimal digits. */
  colour: string;
  seconds: number;
  percent: number;
}

export interface ObjectReport {
  id: number;
  name: string;
  system: string;
  /** By the type of the zones; under `anyType` if that is unknown. */
  shares: ReadonlyMap<number, readonly ZoneShare[]>;
}

export interface Report extends ReportHead {
  objects: readonly ObjectReport[];
}

/** The time that one channel of an object was in a zone. */
interface ZoneTime {
  object: number;
  zone: number;
  channel?: number;
  seconds: number;
}

export const anyType = 0;
/** The ids that stand for time without data, and for time outside all zones. */
const noDataId = -1;
const outsideId = -2;
const outsideColour = '999999';
const grey = 'bdbdbd';

const text = (key: string) => catalogText(`controllers.analyticsTemplate.${key}`);

export function readHead(json: JsonMap): ReportHead {
  const time = (...keys: string[]) => readJsonPath(keys, json, 'number');
  return {
    id: idIn(json),
    name: nameIn(json),
    from: time('period', 'raraz'),
    to: time('period', 'end'),
    created: time('created_at'),
  };
}

export function readReport(json: JsonMap): Report {
  const head = readHead(json);
  const records = recordsIn(json, 'objects');
  const zones = new Map(recordsIn(json, 'zones').map((zone) => [idIn(zone), zone]));
  const times = (readJsonPath(['values'], json, 'list') ?? []).map(readZoneTime);
  const { from, to } = head;
  const periodSeconds = from === undefined || to === undefined ? 0 : Math.floor((to - from) / 1000);

  const objects: ObjectReport[] = [];
  for (const record of records) {
    const id = idIn(record);
    const objectTimes = times.filter(({ object }) => object === id);
    if (!objectTimes.length) continue;
    const shares = sharesOf(objectTimes, zones, periodSeconds);
    const system = records.find((other) => other.id === record.system_id);
    objects.push({ id, name: nameIn(record), system: system ? nameIn(system) : '', shares });
  }
  const sortName = ({ system, name }: ObjectReport) => (system + name).toLowerCase();
  objects.sort((one, other) => compareTexts(sortName(one), sortName(other)));
  return { ...head, objects };
}

const readZoneTime = (value: Json): ZoneTime => ({
  object: idIn(value, 'object_id'),
  zone: idIn(value, 'zone_id'),
  channel: readJsonPath(['index'], value, 'integer'),
  seconds: readJsonPath(['value_seconds'], value, 'number') ?? 0,
});

/** The shares of one object, by the type of their zones. */
function sharesOf(
  times: readonly ZoneTime[],
  zones: ReadonlyMap<number, JsonMap>,
  periodSeconds: number,
): ObjectReport['shares'] {
  const wasInZone = times.some(({ zone }) => zone >= 0);
  const typeOf = wasInZone ? typeByChannel(times, zones) : typeOfOneChannel(times, zones);
  const shares = new Map<number, ZoneShare[]>();
  for (const time of times) {
    const type = typeOf(time);
    if (type === undefined) continue;
    const { zone, seconds } = time;
    const percent = periodSeconds > 0 ? (100 * seconds) / periodSeconds : 0;
    const share = { zone, ...lookOf(zone, zones.get(zone)), seconds, percent };
    shares.set(type, [...(shares.get(type) ?? []), share]);
  }
  const sortedShares = [...shares].toSorted(([one], [other]) => one - other);
  return new Map(sortedShares.map(([type, zoneShares]) => [type, zoneShares.toSorted(compareShares)]));
}

/** Returns the type under which a time is listed, or undefined to leave the time out. */
type TypeOfTime = (time: ZoneTime) => number | undefined;

const zoneTypeIn = (zone: JsonMap | undefined) => readJsonPath(['zone_type'], zone, 'integer');

/** Lists time outside the zones with the zones of the same channel. */
function typeByChannel(times: readonly ZoneTime[], zones: ReadonlyMap<number, JsonMap>): TypeOfTime {
  const ownType = ({ zone }: ZoneTime) => zoneTypeIn(zones.get(zone));
  return (time) => {
    if (time.zone >= 0) return ownType(time);
    const siblings = times.filter(({ channel }) => channel === time.channel);
    return siblings.map(ownType).find((type) => type !== undefined);
  };
}

/** For an object that was never in a zone: counts one channel, or the times would add up to more than the period. */
function typeOfOneChannel(times: readonly ZoneTime[], zones: ReadonlyMap<number, JsonMap>): TypeOfTime {
  const countedTime = times.find(({ zone }) => zone === outsideId) ?? times[0];
  // The object could belong to any zone, so its type is known only if all zones share one.
  const [firstType, ...otherTypes] = new Set(Array.from(zones.values(), zoneTypeIn));
  const type = otherTypes.length ? anyType : firstType;
  return ({ channel }) => (channel === countedTime?.channel ? type : undefined);
}

function lookOf(id: number, zone: JsonMap | undefined): Pick<ZoneShare, 'label' | 'colour'> {
  if (id === outsideId) return { label: text('zoneOutside'), colour: outsideColour };
  if (!zone) return { label: catalogText('overview.noData'), colour: grey };
  return { label: nameIn(zone), colour: colourIn(zone, grey) };
}

/** Largest first, with the time in no zone last. */
function compareShares(one: ZoneShare, other: ZoneShare): number {
  const isLast = ({ zone }: ZoneShare) => zone === outsideId || zone === noDataId;
  if (isLast(one) && isLast(other)) return one.zone - other.zone;
  return Number(isLast(one)) - Number(isLast(other)) || other.percent - one.percent;
}

/** "33.33%", never rounded up. */
export const percentText = (percent: number) =>
  `${readableNumber((Math.floor(percent * 100 + 1e-9) / 100).toFixed(2))}%`;

const units = [
  ['reportDays', 86_400],
  ['reportHours', 3600],
  ['reportMinutes', 60],
  ['reportSeconds', 1],
] as const;

/** The two largest units: "1 d 0 h", "30 min 0 s", "59 s". */
export function spentText(time: number): string {
  const seconds = Math.max(Math.round(time), 0);
  const parts = units.map(([unit, size], at) => {
    const larger = units[at - 1]?.[1];
    return `${Math.floor((larger ? seconds % larger : seconds) / size)} ${text(unit)}`;
  });
  const largestUnit = units.findIndex(([, size]) => seconds >= size);
  return (largestUnit < 0 ? parts.slice(-1) : parts.slice(largestUnit, largestUnit + 2)).join(' ');
}

/** "05.03.2024", or with the time "05.03.2024 09:07", in the user's time zone. */
export function dateText(time: number | undefined, withTime = false): string {
  const date = new Date(time ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return '—';
  const wallTime = toDisplayTime(date);
  return timeText('date', wallTime) + (withTime ? ` ${timeText('time', wallTime)}` : '');
}

/** The period of a report, or its name if it has none. */
export const reportTitle = ({ name, from, to }: ReportHead) =>
  from === undefined ? name : `${dateText(from)} – ${dateText(to)}`;
