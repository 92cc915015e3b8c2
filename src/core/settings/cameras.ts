import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { attempt, parseStored, Queue } from './storing';

export interface Camera {
  uid?: string;
  name: string;
  /** As the cameras' maker numbers or names it. */
  type: Json;
  /** Missing when it can't be read; saving the camera then keeps the stored one. */
  password?: string;
  /** Names given to the channels of a recorder in the oldest version; only read. */
  channelNames?: ReadonlyMap<number, string>;
}

export const camerasKey = 'qelvo_cameras_v1';
export const channelNamesKey = 'qelvo_camera_channel_names_v1';
export const cameraPasswordKey = (uid: string) => `camera_pass_${uid}`;

/** Cameras added on this device; their passwords lie apart, enciphered. */
export class SavedCameras {
  private readonly queue = new Queue();

  constructor(
    private readonly preferences: Preferences,
    private readonly secureStore: SecureStore,
  ) {}

  async load(): Promise<Camera[]> {
    const cameras = await readStoredList(this.preferences, camerasKey);
    const channels = await readStoredList(this.preferences, channelNamesKey);
    return Promise.all(cameras.map((camera) => this.read(camera, channels)));
  }

  /** Adds the camera or replaces the one with its uid. */
  put({ uid, name, type, password }: Camera & { uid: string }): Promise<void> {
    return this.queue.run(async () => {
      if (password !== undefined) await this.secureStore.write(cameraPasswordKey(uid), password);
      const cameras = await readStoredList(this.preferences, camerasKey);
      const place = cameras.findIndex((camera) => camera.uid === uid);
      cameras.splice(place < 0 ? cameras.length : place, 1, { uid, camera_name: name, type });
      await this.preferences.write(camerasKey, JSON.stringify(cameras));
    });
  }

  remove(uid: string): Promise<void> {
    return this.queue.run(async () => {
      await this.secureStore.remove(cameraPasswordKey(uid));
      const cameras = await readStoredList(this.preferences, camerasKey);
      await this.preferences.write(camerasKey, JSON.stringify(cameras.filter((camera) => camera.uid !== uid)));
    });
  }

  private async read(stored: JsonMap, channels: JsonMap[]): Promise<Camera> {
    const camera = { name: readJsonPath(['camera_name'], stored, 'text') ?? '', type: stored.type ?? null };
    const { uid } = stored;
    if (typeof uid !== 'string') return camera;
    const password = await attempt('camera secure read failed: ', () => this.secureStore.read(cameraPasswordKey(uid)));
    const own = channels.filter((channel) => channel.uid === uid);
    return {
      ...camera,
      uid,
      password,
      channelNames: new Map(own.map((one) => [Number(one.channel), String(one.name)])),
    };
  }
}

export async function readStoredList(preferences: Preferences, key: string): Promise<JsonMap[]> {
  const stored = parseStored((await preferences.readText(key)) ?? '[]');
  return Array.isArray(stored) ? stored.filter(isJsonMap) : [];
}
