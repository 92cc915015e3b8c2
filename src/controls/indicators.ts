import { enabledLinks, isLinkUp, type Link } from '../core/catalog/binding/facts';
import { isModeOn, modesOf, numberAt } from '../core/catalog/binding/metrics';
import { objectStatus } from '../core/catalog/binding/status';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { indicatorNames } from '../core/catalog/typeFacts';
import type { CloudObject } from '../core/objects/cloudObject';
import { catalogText } from '../core/texts/catalogTexts';

/** A small icon for one aspect of an object's state. */
export interface Indicator {
  kind: 'mode' | 'lora' | 'wifi' | 'gsm' | 'battery' | 'cloud';
  icon: string;
  /** A word or two below the icon. */
  label: string;
  /** The full description, for tooltips and screen readers. */
  text: string;
  isActive: boolean;
}

/** Links and battery for a tile; for a page, also modes and the cloud connection. */
export function objectIndicators(object: CloudObject, surface: 'tile' | 'page'): Indicator[] {
  if (surface === 'tile') {
    const linkIndicators = enabledLinks(object).flatMap((link) => linkIndicator(object, link) ?? []);
    return [loraIndicator(object, 1), ...linkIndicators, batteryIndicator(object)].filter((one) => one !== undefined);
  }
  const catalog = catalogIfLoaded();
  const namedIndicators = (catalog?.view(object.type, indicatorNames) ?? []).map((name) => {
    if (name === 'cloud') return cloudIndicator(object);
    const link = enabledLinks(object).find((known) => known === name);
    return link && linkIndicator(object, link, true);
  });
  const modes = catalog?.config(object.type)?.value == null ? modeIndicators(object) : [];
  return [...modes, loraIndicator(object, 0), batteryIndicator(object), ...namedIndicators].filter(
    (one) => one !== undefined,
  );
}

function modeIndicators(object: CloudObject): Indicator[] {
  return modesOf(object, 'page').map((mode) => {
    const isActive = isModeOn(object, mode);
    const text = `${mode.caption}: ${catalogText(isActive ? 'app.modeOn' : 'app.modeOff')}`;
    return { kind: 'mode', icon: mode.icon, label: mode.caption, text, isActive };
  });
}

/** @param shift how many more bars the icon shows than the level has */
function loraIndicator(object: CloudObject, shift: number): Indicator | undefined {
  const bars = numberAt(object, 'network.lora.level.bars');
  if (bars === undefined) return undefined;
  const level = clampWhole(bars, 0, 3);
  const icon = level ? `qci-radio-signal-${level + shift}` : 'qci-radio-no-signal';
  return { kind: 'lora', icon, label: 'LoRa', text: `LoRa: ${level}/3`, isActive: level > 0 };
}

/** Whether a controller is connected by this link, and with how many of 4 bars. */
export function linkState(object: CloudObject, link: Link): { isConnected: boolean; bars: number } {
  const isUp = isLinkUp(link, object.valueAt(`network.${link}.state`));
  const isConnected = isUp && enabledLinks(object).includes(link) && objectStatus(object).name !== 'noConnection';
  const bars = isConnected ? (numberAt(object, `network.${link}.level.bars`) ?? 0) : 0;
  return { isConnected, bars: clampWhole(bars, 0, 4) };
}

function linkIndicator(object: CloudObject, link: Link, isOnPage = false): Indicator | undefined {
  if (numberAt(object, `network.${link}.level.bars`) === undefined) return undefined;
  const { isConnected, bars } = linkState(object, link);
  const isRoaming = isOnPage && link === 'gsm' && object.valueAt('network.gsm.roaming') === true;
  const label = catalogText(`global.${link}`) + (isRoaming ? ' · R' : '');
  const icon = bars ? `qci-${link}-${isRoaming ? 'roaming' : 'signal'}-${bars}` : `qci-${link}-no-signal`;
  return { kind: link, icon, label, text: `${label}: ${bars}/4`, isActive: isOnPage ? isConnected : bars > 0 };
}

/** The battery level of a wireless device, from 0 to 4. */
export function batteryLevel(object: CloudObject): number | undefined {
  const level = numberAt(object, 'power.batteries.1.level');
  return level !== undefined && Number.isInteger(level) && level >= 0 && level <= 4 ? level : undefined;
}

function batteryIndicator(object: CloudObject): Indicator | undefined {
  const level = batteryLevel(object);
  if (level === undefined) return undefined;
  const label = catalogText('overview.batteryLevel');
  const icon = `qci-battery-level-${Math.max(level, 1)}`;
  return { kind: 'battery', icon, label, text: `${label}: ${level}/4`, isActive: level > 0 };
}

/** Shows whether a controller is connected to the cloud. */
export function cloudIndicator(object: CloudObject): Indicator {
  const { name, label: status } = objectStatus(object);
  const isActive = name === 'connected';
  const textName = isActive ? 'connectedSmall' : name === 'noConnection' ? 'noConnection' : undefined;
  const label = textName ? catalogText(`controllers.widgets.system.${textName}`) : status;
  const icon = `qci-cloud-${isActive ? 'connected' : 'disconnected'}`;
  return { kind: 'cloud', icon, label, text: label, isActive };
}

const clampWhole = (value: number, min: number, max: number) => Math.min(Math.max(Math.trunc(value), min), max);
