import { makeAutoObservable } from 'mobx';
import { TimeoutFailure } from '../../core/api/errors';
import type { Json } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { Loading } from '../../core/loading';
import { logLine } from '../../core/log/logLine';
import type { Camera, SavedCameras } from '../../core/settings/cameras';
import { withTimeout } from '../../core/turns';
import type { CameraAccount, PhoneCameras } from '../../platform/cameras';

export interface ListedCamera extends Camera {
  /** Whether the camera was added on this phone. */
  isOwn: boolean;
  isOnline?: boolean;
}

const serviceTimeout = 20_000;

/** The cameras added on this phone, and the user's cameras at the maker's service. */
export class CameraList {
  readonly savedCameras: Loading<Camera[]>;
  /** From the maker's service, which may be unavailable. */
  readonly serviceCameras: Loading<ListedCamera[]>;

  constructor(
    private readonly store: SavedCameras,
    private readonly phoneCameras: PhoneCameras | undefined,
    private readonly account: () => CameraAccount,
    /** Whether the account gets the cameras that an older version stored without an owner. */
    takesUnowned = false,
    /** The account that the cameras added here are stored for. */
    private readonly owner = () => account().login,
  ) {
    this.savedCameras = new Loading(() => store.load(owner(), takesUnowned));
    this.serviceCameras = new Loading(() => this.fetchServiceCameras());
    makeAutoObservable<CameraList, 'store' | 'phoneCameras' | 'account' | 'owner'>(this, {
      savedCameras: false,
      serviceCameras: false,
      store: false,
      phoneCameras: false,
      account: false,
      owner: false,
    });
  }

  open(): void {
    void this.load();
  }

  close(): void {
    this.savedCameras.close();
    this.serviceCameras.close();
  }

  async load(): Promise<void> {
    await Promise.all([this.savedCameras.load(), this.serviceCameras.load()]);
  }

  /** A camera in both lists keeps the name that the user gave it. */
  get cameras(): ListedCamera[] {
    const serviceCameras = this.serviceCameras.value ?? [];
    const savedCameras = (this.savedCameras.value ?? []).map((camera) => {
      const serviceCamera = serviceCameras.find(({ uid }) => uid !== undefined && uid === camera.uid);
      return { ...serviceCamera, ...camera, password: camera.password ?? serviceCamera?.password, isOwn: true };
    });
    const savedIds = new Set(savedCameras.map(({ uid }) => uid));
    return [...savedCameras, ...serviceCameras.filter(({ uid }) => !savedIds.has(uid))];
  }

  /** Opens a camera's live picture; returns false if it can't be shown. */
  async show({ uid, password }: Camera): Promise<boolean> {
    if (!this.phoneCameras || uid === undefined || password === undefined) return false;
    try {
      await this.phoneCameras.show(uid, password);
      return true;
    } catch (failure) {
      logLine(`Camera not shown: ${failure}`);
      return false;
    }
  }

  async add(camera: Camera & { uid: string }): Promise<void> {
    await this.store.put(this.owner(), camera);
    await this.savedCameras.load();
  }

  async remove(uid: string): Promise<void> {
    await this.store.remove(this.owner(), uid);
    await this.savedCameras.load();
  }

  private async fetchServiceCameras(): Promise<ListedCamera[]> {
    const { phoneCameras } = this;
    const account = this.account();
    if (!phoneCameras || !account.login) return [];
    const cameras = await withTimeout(
      async () => {
        await phoneCameras.signIn(account);
        return phoneCameras.list(account.login);
      },
      serviceTimeout,
      () => new TimeoutFailure(serviceTimeout),
    );
    return (cameras as Json[]).map(cameraFrom).filter((camera) => camera !== undefined);
  }
}

function cameraFrom(json: Json): ListedCamera | undefined {
  const text = (key: string) => readJsonPath([key], json, 'text');
  const uid = text('uid');
  if (!uid) return undefined;
  const online = readJsonPath(['online'], json, 'integer');
  return {
    uid,
    name: text('camera_name') || uid,
    type: text('type') ?? null,
    password: text('camera_pass'),
    isOnline: online === undefined ? undefined : online === 1,
    isOwn: false,
  };
}
