import { type LinkReading, maxBars, qualityOf, weakQuality } from '../../core/lists/health';

const names = { lora: 'LoRa', wifi: 'Wi-Fi', gsm: 'GSM' };
/** The icons of links and batteries have this many bars. */
const iconBars = 4;

export interface LinkLook {
  icon: string;
  name: string;
  tone: 'good' | 'poor' | 'bad' | 'unknown';
  /** The bars out of the maximum, such as "2/3". */
  level: string;
}

/** The look of a link, whose quality is unknown while its device is offline. */
export function linkLook(link: LinkReading, isOffline: boolean): LinkLook {
  const { kind, bars, isWorking } = link;
  const maxLevel = maxBars[kind];
  const base = `qci-${kind === 'lora' ? 'radio' : kind}`;
  const filledBars = bars === undefined ? iconBars : Math.max(Math.round((bars / maxLevel) * iconBars), 1);
  const quality = isOffline ? undefined : qualityOf([link]);
  return {
    icon: isWorking === false || bars === 0 ? `${base}-no-signal` : `${base}-signal-${Math.min(filledBars, iconBars)}`,
    name: names[kind],
    tone: toneOf(quality),
    level: `${bars ?? '—'}/${maxLevel}`,
  };
}

function toneOf(quality: number | undefined): LinkLook['tone'] {
  if (quality === undefined) return 'unknown';
  if (quality === 0) return 'bad';
  return quality < weakQuality ? 'poor' : 'good';
}

export const batteryBars = (level: number) => Math.min(Math.max(Math.trunc(level), 0), iconBars);
