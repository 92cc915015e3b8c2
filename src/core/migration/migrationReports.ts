import { FormatFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { decodeCharacters } from '../texts/characters';

/** What can happen to a setting, the worst first. */
const settingFates = ['failed', 'defaults', 'rounded', 'preserved'] as const;
export type SettingFate = (typeof settingFates)[number];

/** A setting that wasn't moved unchanged. */
export interface SettingReport {
  id: string;
  fate: SettingFate;
  /** The setting's object, if the cloud names it. */
  objectId?: number;
  objectType?: number;
  name: string;
  /** The setting's path in the object. */
  path?: string;
}

/** The cloud's report on one controller that it has moved. */
export interface SystemReport {
  systemId: number;
  systemType?: number;
  name: string;
  isRunning: boolean;
  settings: readonly SettingReport[];
}

const fates: Readonly<Record<string, SettingFate>> = {
  scale_precision_reduced: 'rounded',
  invalid_scale: 'defaults',
  invalid_unit: 'defaults',
  invalid_sensor_identity: 'defaults',
  ambiguous_sensor_identity: 'defaults',
  existing_value_preserved: 'preserved',
  existing_tariffs_preserved: 'preserved',
};

/** Reads the cloud's list, without entries that name no controller or setting. */
export function readReports(content: Json | undefined): SystemReport[] {
  if (content === undefined) throw new FormatFailure('Missing cloud report');
  if (content === null) return [];
  if (!Array.isArray(content)) throw new FormatFailure('Expected cloud migration list');
  return content
    .filter(isJsonMap)
    .map(readReport)
    .filter((report) => report !== undefined);
}

function readReport(json: JsonMap): SystemReport | undefined {
  const systemId = idIn(json.system_id);
  if (systemId === undefined) return undefined;
  const settings = (Array.isArray(json.report) ? json.report : []).filter(isJsonMap).flatMap(readSetting);
  return {
    systemId,
    systemType: idIn(json.system_type),
    name: nameIn(json.system_name),
    isRunning: json.status === 'waiting' || json.status === 'processing',
    settings: settingFates.flatMap((fate) => settings.filter((setting) => setting.fate === fate)),
  };
}

function readSetting({ id, code, object_id, object_type, name, path }: JsonMap): SettingReport[] {
  if (typeof id !== 'string' || !id) return [];
  const fate = typeof code === 'string' && Object.hasOwn(fates, code) ? fates[code]! : 'failed';
  const object = { objectId: idIn(object_id), objectType: idIn(object_type), name: nameIn(name) };
  return [{ id, fate, ...object, path: typeof path === 'string' ? path : undefined }];
}

const idIn = (value: Json | undefined) => (Number.isInteger(value) && Number(value) > 0 ? Number(value) : undefined);
const nameIn = (value: Json | undefined) => (typeof value === 'string' ? decodeCharacters(value) : '');
