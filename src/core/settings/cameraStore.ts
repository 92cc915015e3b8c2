import type { Preferences } from '../../platform/preferences';
import type { JsonMap } from '../json/json';
import { mapsAt } from '../json/read';
import { parseStored } from './storing';

export const camerasKey = 'qelvo_cameras_v1';
export const channelNamesKey = 'qelvo_camera_channel_names_v1';
/** @param name what the entry calls its password; an entry of an older version names none, and has it under its uid */
export const cameraPasswordKey = (name: string) => `camera_pass_${name}`;

export async function readStoredList(preferences: Preferences, key: string): Promise<JsonMap[]> {
  return mapsAt([], parseStored((await preferences.readText(key)) ?? '[]'));
}
