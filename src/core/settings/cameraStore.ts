import type { Preferences } from '../../platform/preferences';
import type { JsonMap } from '../json/json';
import { mapsAt } from '../json/read';
import { parseStored } from './storing';

export const camerasKey = 'qelvo_cameras_v1';
export const channelNamesKey = 'qelvo_camera_channel_names_v1';
/** @param name the entry's `password_key`; entries of an older version have none, and use their uid */
export const cameraPasswordKey = (name: string) => `camera_pass_${name}`;

export async function readStoredList(preferences: Preferences, key: string): Promise<JsonMap[]> {
  return mapsAt([], parseStored((await preferences.readText(key)) ?? '[]'));
}
