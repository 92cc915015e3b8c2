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
    if (takesUnowned) await this.queue.run(() => this.adoptUnowned(owner));
    const cameras = await readStoredList(this.preferences, camerasKey);
    const channels = await readStoredList(this.preferences, channelNamesKey);
    return Promise.all(cameras.filter(isOf(owner)).map((camera) => this.read(camera, channels)));
  }

  /** Adds the camera or replaces the one with its uid. */
  put(owner: string, { uid, name, type, password }: Camera & { uid: string }): Promise<void> {
    return this.queue.run(async () => {
      const cameras = await readStoredList(this.preferences, camerasKey);
      const index = cameras.findIndex((camera) => camera.uid === uid && isOf(owner)(camera));
      const key = index < 0 ? crypto.randomUUID() : keyOf(cameras[index]!);
      if (password !== undefined) await this.secureStore.write(cameraPasswordKey(key), password);
      const camera = { uid, camera_name: name, type, owner: normaliseLogin(owner), password_key: key };
      cameras.splice(index < 0 ? cameras.length : index, 1, camera);
      await this.write(cameras);
    });
  }

  remove(owner: string, uid: string): Promise<void> {
    return this.queue.run(async () => {
      const cameras = await readStoredList(this.preferences, camerasKey);
      const removedCameras = cameras.filter((camera) => camera.uid === uid && isOf(owner)(camera));
      await this.removeCameras(removedCameras, cameras);
    });
  }

  /** Removes the guests' cameras. */
  async clearGuests(): Promise<void> {
    for (const { uid } of await this.load('')) if (uid !== undefined) await this.remove('', uid);
  }

  /** Moves the cameras to the account's new e-mail address, where they replace the same ones. */
  rename(owner: string, email: string): Promise<void> {
    return this.queue.run(async () => {
      const cameras = await readStoredList(this.preferences, camerasKey);
      const movedCameras = cameras.filter(isOf(owner));
      const existingCameras = cameras.filter((camera) => isOf(email)(camera) && !movedCameras.includes(camera));
      for (const camera of movedCameras) camera.owner = normaliseLogin(email);
      const replacedCameras = existingCameras.filter(({ uid }) => movedCameras.some((camera) => camera.uid === uid));
      await this.removeCameras(replacedCameras, cameras);
    });
  }

  private async adoptUnowned(owner: string): Promise<void> {
    const cameras = await readStoredList(this.preferences, camerasKey);
    const unowned = cameras.filter((camera) => camera.owner === undefined);
    for (const camera of unowned) camera.owner = normaliseLogin(owner);
    if (unowned.length) await this.write(cameras);
  }

  private async removeCameras(removedCameras: JsonMap[], cameras: JsonMap[]): Promise<void> {
    for (const camera of removedCameras) await this.secureStore.remove(cameraPasswordKey(keyOf(camera)));
    await this.write(cameras.filter((camera) => !removedCameras.includes(camera)));
  }

  private write(cameras: JsonMap[]): Promise<void> {
    return this.preferences.write(camerasKey, JSON.stringify(cameras));
  }

  private async read(storedCamera: JsonMap, channels: JsonMap[]): Promise<Camera> {
    const camera = { name: readJsonPath(['camera_name'], storedCamera, 'text') ?? '', type: storedCamera.type ?? null };
    const { uid } = storedCamera;
    if (typeof uid !== 'string') return camera;
    const password = await attempt('camera secure read failed: ', () =>
      this.secureStore.read(cameraPasswordKey(keyOf(storedCamera))),
    );
    const ownChannels = channels.filter((channel) => channel.uid === uid);
    return {
      ...camera,
      uid,
      password,
      channelNames: new Map(ownChannels.map((one) => [Number(one.channel), String(one.name)])),
    };
  }
}

const isOf = (owner: string) => (camera: JsonMap) => camera.owner === normaliseLogin(owner);
const keyOf = ({ password_key, uid }: JsonMap) => String(password_key ?? uid);
