import type { CSSProperties } from 'react';
import { blockTone } from '../../../core/catalog/binding/buderus/tone';
import { objectStatus } from '../../../core/catalog/binding/status';
import { catalogIfLoaded } from '../../../core/catalog/catalog';
import { presentation } from '../../../core/catalog/statuses';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { useApp } from '../../../ui/appContext';
import { buderusLarge, buderusWide } from './presets';

/** The object's state, as the colours of its tile show it. */
export type TileTone = 'neutral' | 'offline' | 'on' | 'off' | 'alarm' | 'other' | 'normal';

const tileTones = { success: 'normal', danger: 'alarm', warning: 'other', info: 'on', muted: 'off' } as const;

const boilerTones: Readonly<Record<string, TileTone>> = {
  onHeating: 'on',
  onDHWTakeOff: 'on',
  onDHWHeating: 'on',
  coolantHeating: 'on',
  onIdle: 'off',
  onCirculation: 'other',
};

/** The presets that sum up an installation: their tone is that of its modules. */
const summaryPresets: readonly (number | undefined)[] = [buderusWide, buderusLarge];

const moduleTone = (object: CloudObject, preset?: number) =>
  summaryPresets.includes(preset) ? blockTone(object) : undefined;

export function tileTone(object: CloudObject, preset?: number): TileTone {
  const toneFromModules = moduleTone(object, preset);
  if (toneFromModules) return toneFromModules;
  const { code, name = '', tone } = objectStatus(object);
  const typeLook = catalogIfLoaded()?.view(object.type, presentation) ?? presentation.empty;
  if (code === undefined) return 'neutral';
  if (name === 'noConnection') return 'offline';
  if (typeLook.kind === 'relay' && typeLook.hasSwitch)
    return typeLook.onStatuses.includes(code) ? 'on' : tone === 'danger' ? 'alarm' : 'off';
  if (typeLook.kind === 'energy') return tone === 'danger' ? 'alarm' : 'neutral';
  if (typeLook.kind === 'boiler' && tone !== 'danger' && Object.hasOwn(boilerTones, name)) return boilerTones[name]!;
  if (typeLook.kind === 'program' && typeLook.activeStatuses.includes(code)) return 'normal';
  return tileTones[tone];
}

const shades = {
  light: {
    good: '#1E9E3A',
    bad: '#D62828',
    warm: '#B86E00',
    idle: '#C4C4CC',
    offline: '#E9E9EE',
    alarm: '#FDECEC',
    alarmEdge: '#F3BDBD',
  },
  dark: {
    good: '#30D158',
    bad: '#FF453A',
    warm: '#FFB340',
    idle: '#4A4A50',
    offline: '#0A0A0B',
    alarm: '#FF453A21',
    alarmEdge: '#FF453A6B',
  },
};

/**
 * The colours that a tile adds to those of the theme: --back and --rim for its frame, --tone for its state, and --good,
 * --bad and --idle.
 */
export function tileColours(object: CloudObject, isDark: boolean, isPlain = false, preset?: number): CSSProperties {
  const tone = tileTone(object, preset);
  const { good, bad, warm, idle, offline, alarm, alarmEdge } = shades[isDark ? 'dark' : 'light'];
  const { kind } = catalogIfLoaded()?.view(object.type, presentation) ?? presentation.empty;
  const mix = (colour: string, share: number, ground: string) =>
    `color-mix(in srgb, ${colour} ${share}%, var(${ground}))`;
  const frameColours = (): [background: string, border: string] => {
    if (tone === 'alarm' && !isPlain) return [alarm, alarmEdge];
    if (tone === 'offline' && !isPlain) return [offline, 'var(--edge)'];
    if (tone === 'on' && kind === 'relay')
      return [mix('var(--accent)', 14, '--tile'), mix('var(--accent)', 42, '--edge')];
    if (tone === 'other' && moduleTone(object, preset)) return [mix('#ffb340', 13, '--tile'), 'var(--edge)'];
    return ['var(--tile)', 'var(--edge)'];
  };
  const [background, border] = frameColours();
  const accents: Record<TileTone, string> = {
    alarm: bad,
    offline: 'var(--soft)',
    off: 'var(--soft)',
    neutral: kind === 'energy' && objectStatus(object).name ? good : 'var(--soft)',
    on: kind === 'boiler' ? 'var(--accent-text)' : good,
    other: warm,
    normal: good,
  };
  return {
    '--back': background,
    '--rim': border,
    '--tone': accents[tone],
    '--good': good,
    '--bad': bad,
    '--idle': idle,
  };
}

/** The text scale of tiles: the phone's, or 1 if the user has fixed it. */
export function useTileTextScale(): number {
  const { settings, platform } = useApp();
  return settings.current.fixedTileScale ? 1 : platform.screen.textScale;
}

/** The height of a cell on a board with two columns, in pixels. */
export const cellHeight = (textScale: number) => 112 * Math.max(textScale, 1) + 12;

/** Icons and controls grow half as much as texts. */
export const controlScale = (textScale: number) => 1 + (textScale - 1) / 2;
