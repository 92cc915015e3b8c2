import { readJsonPath } from '../../json/read';
import { isLoraAdapter } from '../../model/typeCode';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { relatedObject } from './values';

export interface LoraLink {
  adapter: CloudObject;
  /** The device's signal strength. Undefined while it is offline. */
  dbm?: number;
}

/** The adapter to which a wireless device is connected, if the user may see it. */
export function loraLink(object: CloudObject): LoraLink | undefined {
  const id = object.valueAt('settings.lora.master_id');
  const adapter = typeof id === 'number' && id > 0 && id !== object.id ? relatedObject(object, id) : undefined;
  if (!adapter || !isLoraAdapter(adapter.type)) return undefined;
  if ((readJsonPath(['access', 'permission'], adapter.ownJson, 'integer') ?? 1) < 1) return undefined;
  const { online, dbm } = readJsonPath(['dashboard', 'connections', String(object.id)], adapter.ownJson, 'map') ?? {};
  return { adapter, dbm: online === true && typeof dbm === 'number' ? dbm : undefined };
}

/** Such as "Upstairs · −97 dBm". */
export function loraLinkText({ adapter, dbm }: LoraLink): string {
  const level = dbm === undefined ? undefined : `${String(dbm).replace('-', '−')}\u{a0}${catalogText('units.dbm')}`;
  return [adapter.name, level].filter(Boolean).join(' · ');
}
