import { makeAutoObservable, observable, runInAction } from 'mobx';
import { Loading, reloadAndRethrow } from '../../core/loading';
import type { Notices } from '../../core/notices';
import { catalogText } from '../../core/texts/catalogTexts';
import { StaleAnswer } from '../../core/turns';
import type { Platform } from '../../platform/platform';
import { cleanFileName, datedFileName, fileEnding } from '../fileNames';

export interface Photo {
  id: number | string;
  name: string;
  time?: Date;
}

export interface PhotoSource {
  /** Lists the photos, the newest first. */
  list(): Promise<Photo[]>;
  read(photo: Photo): Promise<Blob>;
  /** Missing if photos can't be deleted. */
  remove?(photo: Photo): Promise<void>;
  /** Calls `change` when there may be new photos, until the result is called. */
  follow?(change: () => void): () => void;
}

interface PhotosServices {
  platform: Pick<Platform, 'saveFile'>;
  notices: Notices;
}

const pageSize = 12;

/** The photos of a camera, and the pending operations on them. Each file is fetched once. */
export class Photos {
  readonly photoList: Loading<Photo[]>;
  private visibleCount = pageSize;
  private readonly pendingKeys = observable.set<string>();
  private readonly files = new Map<Photo['id'], Promise<Blob>>();
  private isClosed = false;
  private stopFollowing: (() => void) | undefined;

  constructor(
    readonly source: PhotoSource,
    private readonly objectName: string,
    private readonly services: PhotosServices,
  ) {
    this.photoList = new Loading(() => source.list());
    makeAutoObservable<Photos, 'pendingKeys' | 'files' | 'isClosed' | 'stopFollowing' | 'objectName' | 'services'>(
      this,
      {
        source: false,
        photoList: false,
        pendingKeys: false,
        files: false,
        isClosed: false,
        stopFollowing: false,
        objectName: false,
        services: false,
        read: false,
      },
    );
  }

  open(): void {
    void this.photoList.load();
    this.stopFollowing = this.source.follow?.(() => void this.photoList.load());
  }

  close(): void {
    this.isClosed = true;
    this.stopFollowing?.();
    this.photoList.close();
  }

  get allPhotos(): readonly Photo[] {
    return this.photoList.value ?? [];
  }

  /** The photos to render; `showMore` adds some. */
  get visiblePhotos(): readonly Photo[] {
    return this.allPhotos.slice(0, this.visibleCount);
  }

  showMore(): void {
    this.visibleCount += pageSize;
  }

  read(photo: Photo): Promise<Blob> {
    const knownFile = this.files.get(photo.id);
    if (knownFile) return knownFile;
    const file = this.source.read(photo);
    this.files.set(photo.id, file);
    file.catch(() => this.files.delete(photo.id));
    return file;
  }

  isBusy({ id }: Photo, operation: 'save' | 'remove'): boolean {
    return this.pendingKeys.has(`${operation} ${id}`);
  }

  save(photo: Photo): Promise<void> {
    return this.perform(photo, 'save', 'app.downloadFailed', async () => {
      const file = await this.read(photo);
      if (this.isClosed) return;
      await this.services.platform.saveFile(
        new File([file], this.fileName(photo), { type: file.type || 'image/jpeg' }),
      );
    });
  }

  remove(photo: Photo): Promise<void> {
    return this.perform(photo, 'remove', 'app.fileDeleteFailed', async () => {
      await this.source.remove?.(photo).catch(reloadAndRethrow(() => this.photoList.load()));
      if (this.isClosed) return;
      this.files.delete(photo.id);
      runInAction(() => (this.photoList.value = this.allPhotos.filter(({ id }) => id !== photo.id)));
      // A list that was requested before may still contain the photo.
      if (this.photoList.state === 'loading') void this.photoList.load();
      this.services.notices.show({ title: catalogText('app.photoDeleted'), tone: 'success' });
    });
  }

  /** A photo without a time keeps its own name. */
  private fileName({ name, time }: Photo): string {
    return time
      ? datedFileName(this.objectName, time, fileEnding(name) ?? '.jpg')
      : cleanFileName(fileEnding(name) ? name : `${name}.jpg`);
  }

  private async perform(
    photo: Photo,
    operation: 'save' | 'remove',
    failureKey: string,
    run: () => Promise<void>,
  ): Promise<void> {
    if (this.isBusy(photo, operation)) return;
    const key = `${operation} ${photo.id}`;
    this.pendingKeys.add(key);
    try {
      await run();
    } catch (failure) {
      if (!(failure instanceof StaleAnswer))
        this.services.notices.show({ title: catalogText(failureKey), tone: 'error' });
    } finally {
      runInAction(() => this.pendingKeys.delete(key));
    }
  }
}
