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

const timeout = 20_000;

/** The cameras added on this phone, and the user's cameras at the maker's service. */
export class CameraList {
  readonly saved: Loading<Camera[]>;
  /** From the maker's service, which may be unavailable. */
  readonly known: Loading<ListedCamera[]>;

  constructor(
    private readonly store: SavedCameras,
    private readonly phone: PhoneCameras | undefined,
    private readonly account: () => CameraAccount,
    /** Whether the account gets the cameras that an older version stored without an owner. */
    takesUnowned = false,
  ) {
    this.saved = new Loading(() => store.load(account().login, takesUnowned));
    this.known = new Loading(() => this.ask());
    makeAutoObservable<CameraList, 'store' | 'phone' | 'account'>(this, {
      saved: false,
      known: false,
      store: false,
      phone: false,
      account: false,
    });
  }

  open(): void {
    void this.load();
  }

  close(): void {
    this.saved.close();
    this.known.close();
  }

  async load(): Promise<void> {
    await Promise.all([this.saved.load(), this.known.load()]);
  }

  /** A camera in both lists keeps the name that the user gave it. */
  get all(): ListedCamera[] {
    const known = this.known.value ?? [];
    const saved = (this.saved.value ?? []).map((camera) => {
      const same = known.find(({ uid }) => uid !== undefined && uid === camera.uid);
      return { ...same, ...camera, password: camera.password ?? same?.password, isOwn: true };
    });
    const own = new Set(saved.map(({ uid }) => uid));
    return [...saved, ...known.filter(({ uid }) => !own.has(uid))];
  }

  /** Opens a camera's live picture; returns false if it can't be shown. */
  async show({ uid, password }: Camera): Promise<boolean> {
    if (!this.phone || uid === undefined || password === undefined) return false;
    try {
      await this.phone.show(uid, password);
      return true;
    } catch (failure) {
      logLine(`Camera not shown: ${failure}`);
      return false;
    }
  }

  async add(camera: Camera & { uid: string }): Promise<void> {
    await this.store.put(this.account().login, camera);
    await this.saved.load();
  }

  async remove(uid: string): Promise<void> {
    await this.store.remove(this.account().login, uid);
    await this.saved.load();
  }

  private async ask(): Promise<ListedCamera[]> {
    const { phone } = this;
    const account = this.account();
    if (!phone || !account.login) return [];
    const cameras = await withTimeout(
      async () => {
        await phone.signIn(account);
        return phone.list(account.login);
      },
      timeout,
      () => new TimeoutFailure(timeout),
    );
    return (cameras as Json[]).flatMap(cameraFrom);
  }
}

function cameraFrom(json: Json): ListedCamera[] {
  const text = (key: string) => readJsonPath([key], json, 'text');
  const uid = text('uid');
  if (!uid) return [];
  const online = readJsonPath(['online'], json, 'integer');
  return [
    {
      uid,
      name: text('camera_name') || uid,
      type: text('type') ?? null,
      password: text('camera_pass'),
      isOnline: online === undefined ? undefined : online === 1,
      isOwn: false,
    },
  ];
}
