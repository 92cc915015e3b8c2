import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { normaliseLogin } from './appSettings';
import { cameraPasswordKey, camerasKey, channelNamesKey, readStoredList } from './cameraStore';
import { attempt, Queue } from './storing';

export interface Camera {
  uid?: string;
  name: string;
  /** The maker's number or name for this type. */
  type: Json;
  /** Missing if it can't be read; saving the camera then keeps the stored one. */
  password?: string;
  /** The channel names of a recorder from the oldest version; only read. */
  channelNames?: ReadonlyMap<number, string>;
}

/** The cameras added on this device, separate for each account. Their passwords are kept in the secure store. */
export class SavedCameras {
  private readonly queue = new Queue();

  constructor(
    private readonly preferences: Preferences,
    private readonly secureStore: SecureStore,
  ) {}

  /** @param takesUnowned whether the account gets the cameras of an older version, which knew no owners */
  async load(owner: string, takesUnowned = false): Promise<Camera[]> {
    if (takesUnowned) await this.queue.run(() => this.takeUnowned(owner));
    const all = await readStoredList(this.preferences, camerasKey);
    const channels = await readStoredList(this.preferences, channelNamesKey);
    return Promise.all(all.filter(isOf(owner)).map((camera) => this.read(camera, channels)));
  }

  /** Adds the camera or replaces the one with its uid. */
  put(owner: string, { uid, name, type, password }: Camera & { uid: string }): Promise<void> {
    return this.queue.run(async () => {
      const all = await readStoredList(this.preferences, camerasKey);
      const place = all.findIndex((camera) => camera.uid === uid && isOf(owner)(camera));
      const key = place < 0 ? crypto.randomUUID() : keyOf(all[place]!);
      if (password !== undefined) await this.secureStore.write(cameraPasswordKey(key), password);
      const camera = { uid, camera_name: name, type, owner: normaliseLogin(owner), password_key: key };
      all.splice(place < 0 ? all.length : place, 1, camera);
      await this.write(all);
    });
  }

  remove(owner: string, uid: string): Promise<void> {
    return this.queue.run(async () => {
      const all = await readStoredList(this.preferences, camerasKey);
      const leaving = all.filter((camera) => camera.uid === uid && isOf(owner)(camera));
      await this.drop(leaving, all);
    });
  }

  /** Removes the guests' cameras. */
  async clearGuests(): Promise<void> {
    for (const { uid } of await this.load('')) if (uid !== undefined) await this.remove('', uid);
  }

  /** Moves the cameras to the account's new e-mail address, where they replace the same ones. */
  rename(owner: string, email: string): Promise<void> {
    return this.queue.run(async () => {
      const all = await readStoredList(this.preferences, camerasKey);
      const moving = all.filter(isOf(owner));
      const others = all.filter((camera) => isOf(email)(camera) && !moving.includes(camera));
      for (const camera of moving) camera.owner = normaliseLogin(email);
      const replaced = others.filter(({ uid }) => moving.some((camera) => camera.uid === uid));
      await this.drop(replaced, all);
    });
  }

  private async takeUnowned(owner: string): Promise<void> {
    const all = await readStoredList(this.preferences, camerasKey);
    const unowned = all.filter((camera) => camera.owner === undefined);
    for (const camera of unowned) camera.owner = normaliseLogin(owner);
    if (unowned.length) await this.write(all);
  }

  private async drop(leaving: JsonMap[], all: JsonMap[]): Promise<void> {
    for (const camera of leaving) await this.secureStore.remove(cameraPasswordKey(keyOf(camera)));
    await this.write(all.filter((camera) => !leaving.includes(camera)));
  }

  private write(cameras: JsonMap[]): Promise<void> {
    return this.preferences.write(camerasKey, JSON.stringify(cameras));
  }

  private async read(stored: JsonMap, channels: JsonMap[]): Promise<Camera> {
    const camera = { name: readJsonPath(['camera_name'], stored, 'text') ?? '', type: stored.type ?? null };
    const { uid } = stored;
    if (typeof uid !== 'string') return camera;
    const password = await attempt('camera secure read failed: ', () =>
      this.secureStore.read(cameraPasswordKey(keyOf(stored))),
    );
    const own = channels.filter((channel) => channel.uid === uid);
    return {
      ...camera,
      uid,
      password,
      channelNames: new Map(own.map((one) => [Number(one.channel), String(one.name)])),
    };
  }
}

const isOf = (owner: string) => (camera: JsonMap) => camera.owner === normaliseLogin(owner);
const keyOf = ({ password_key, uid }: JsonMap) => String(password_key ?? uid);
