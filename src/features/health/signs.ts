import { type LinkReading, maxBars, qualityOf, weakQuality } from '../../core/lists/health';

const names = { lora: 'LoRa', wifi: 'Wi-Fi', gsm: 'GSM' };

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
  const most = maxBars[kind];
  const base = `qci-${kind === 'lora' ? 'radio' : kind}`;
  // The icons of all kinds have four bars.
  const filled = bars === undefined ? 4 : Math.min(Math.max(Math.round((bars / most) * 4), 1), 4);
  const quality = isOffline ? undefined : qualityOf([link]);
  return {
    icon: isWorking === false || bars === 0 ? `${base}-no-signal` : `${base}-signal-${filled}`,
    name: names[kind],
    tone: quality === undefined ? 'unknown' : quality === 0 ? 'bad' : quality < weakQuality ? 'poor' : 'good',
    level: `${bars ?? '—'}/${most}`,
  };
}

export const batteryBars = (level: number) => Math.min(Math.max(Math.trunc(level), 0), 4);
