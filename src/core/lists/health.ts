import { computed, type IComputedValue, makeObservable } from 'mobx';
import { enabledLinks } from '../catalog/binding/facts';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds, FeedSource } from './feeds';
import { ListedObjects } from './listedObjects';
import { LiveList } from './liveList';

/** How many bars a link of each kind can have. */
export const maxBars = { lora: 3, wifi: 4, gsm: 4 };
const fullBattery = 4;
const lowBattery = 1;
/** A link below this share of its full quality is weak. */
export const weakQuality = 0.34;
const noConnection = 0;

export interface LinkReading {
  kind: keyof typeof maxBars;
  bars: number | undefined;
  dbm: number | undefined;
  /** Undefined if the device doesn't report it. */
  isWorking: boolean | undefined;
}

export interface HealthEntry {
  object: CloudObject;
  links: readonly LinkReading[];
  /** The level of the weakest battery, up to 4. */
  battery: number | undefined;
  isOffline: boolean;
  isWeak: boolean;
  isBatteryLow: boolean;
}

/** All devices of the account, to find those with a problem in their connection or power. */
export class HealthSource extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();
  private readonly entries = new WeakMap<CloudObject, IComputedValue<HealthEntry>>();

  constructor(feeds: Feeds) {
    super(feeds, {}, Infinity);
    makeObservable(this, { problems: computed });
  }

  /** Worst first. */
  get problems(): readonly HealthEntry[] {
    const ranked = this.items
      .map((object) => this.entryOf(object))
      .filter(({ links, battery }) => links.length || battery !== undefined)
      .filter(({ isOffline, isWeak, isBatteryLow }) => isOffline || isWeak || isBatteryLow)
      .map((entry) => ({ entry, score: scoreOf(entry), name: entry.object.name.toLowerCase() }));
    const byName = (one: string, other: string) => (one < other ? -1 : Number(one > other));
    return ranked
      .toSorted((one, other) => one.score - other.score || byName(one.name, other.name))
      .map(({ entry }) => entry);
  }

  /** An entry is only read again when its object has changed. */
  private entryOf(object: CloudObject): HealthEntry {
    const entry = this.entries.get(object) ?? computed(() => readHealth(object));
    this.entries.set(object, entry);
    return entry.get();
  }

  protected source(): FeedSource {
    return { path: 'devices/power-network' };
  }

  protected apply(type: string, body: JsonMap): void {
    if (this.objects.apply(type, body)) this.publish(this.objects.all, false);
  }
}

function readHealth(object: CloudObject): HealthEntry {
  const json = object.ownJson;
  const allowed: string[] = ['lora', ...enabledLinks(object)];
  const links = (['lora', 'wifi', 'gsm'] as const)
    .filter((kind) => allowed.includes(kind) && readJsonPath(['network'], json, 'map')?.[kind] != null)
    .map((kind) => readLink(kind, json));
  const battery = weakestBattery(object);
  const isOffline = readJsonPath(['state', 'status'], json, 'integer') === noConnection;
  const isWeak = !isOffline && (qualityOf(links) ?? 1) < weakQuality;
  return { object, links, battery, isOffline, isWeak, isBatteryLow: isBatteryLow(object) };
}

export const isBatteryLow = (object: CloudObject): boolean => (weakestBattery(object) ?? fullBattery) <= lowBattery;

function weakestBattery({ ownJson }: CloudObject): number | undefined {
  const levels = Object.values(readJsonPath(['power'], ownJson, 'map')?.batteries ?? {})
    .map((battery) => readJsonPath(['level'], battery, 'number'))
    .filter((level) => level !== undefined);
  return levels.length ? Math.min(...levels) : undefined;
}

function readLink(kind: LinkReading['kind'], json: JsonMap): LinkReading {
  const numberAt = (...path: string[]) => readJsonPath(['network', kind, ...path], json, 'number');
  const state = numberAt('state');
  return {
    kind,
    bars: numberAt('level', 'bars'),
    dbm: numberAt('level', 'dbm'),
    isWorking: state === undefined ? undefined : state === 0,
  };
}

/** The quality of the best link, from 0 to 1; undefined if unknown. */
export function qualityOf(links: readonly LinkReading[]): number | undefined {
  const qualities = links.map(linkQuality).filter((quality) => quality !== undefined);
  return qualities.length ? Math.max(...qualities) : undefined;
}

function linkQuality({ kind, bars, isWorking }: LinkReading): number | undefined {
  if (isWorking === false) return 0;
  return bars === undefined ? undefined : Math.min(bars / maxBars[kind], 1);
}

function scoreOf({ links, battery = fullBattery, isOffline }: HealthEntry): number {
  const charge = Math.min(Math.max(Math.trunc(battery), 0), fullBattery) / fullBattery;
  return isOffline ? -1 : Math.min(qualityOf(links) ?? 1, charge);
}
