import { makeAutoObservable, observable, runInAction } from 'mobx';
import { Loading } from '../../core/loading';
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

const step = 12;

/** The photos of a camera, and the pending operations on them. Each file is fetched once. */
export class Photos {
  readonly answer: Loading<Photo[]>;
  private count = step;
  private readonly busy = observable.set<string>();
  private readonly files = new Map<Photo['id'], Promise<Blob>>();
  private isClosed = false;
  private stop: (() => void) | undefined;

  constructor(
    readonly source: PhotoSource,
    private readonly objectName: string,
    private readonly services: PhotosServices,
  ) {
    this.answer = new Loading(() => source.list());
    makeAutoObservable<Photos, 'busy' | 'files' | 'isClosed' | 'stop' | 'objectName' | 'services'>(this, {
      source: false,
      answer: false,
      busy: false,
      files: false,
      isClosed: false,
      stop: false,
      objectName: false,
      services: false,
      read: false,
    });
  }

  open(): void {
    void this.answer.load();
    this.stop = this.source.follow?.(() => void this.answer.load());
  }

  close(): void {
    this.isClosed = true;
    this.stop?.();
    this.answer.close();
  }

  get all(): readonly Photo[] {
    return this.answer.value ?? [];
  }

  /** The photos to render; `showMore` adds some. */
  get shown(): readonly Photo[] {
    return this.all.slice(0, this.count);
  }

  showMore(): void {
    this.count += step;
  }

  read(photo: Photo): Promise<Blob> {
    const known = this.files.get(photo.id);
    if (known) return known;
    const file = this.source.read(photo);
    this.files.set(photo.id, file);
    file.catch(() => this.files.delete(photo.id));
    return file;
  }

  isBusy({ id }: Photo, work: 'save' | 'remove'): boolean {
    return this.busy.has(`${work} ${id}`);
  }

  save(photo: Photo): Promise<void> {
    return this.run(photo, 'save', 'app.downloadFailed', async () => {
      const file = await this.read(photo);
      if (this.isClosed) return;
      await this.services.platform.saveFile(
        new File([file], this.fileName(photo), { type: file.type || 'image/jpeg' }),
      );
    });
  }

  remove(photo: Photo): Promise<void> {
    return this.run(photo, 'remove', 'app.fileDeleteFailed', async () => {
      await this.source.remove?.(photo);
      if (this.isClosed) return;
      this.files.delete(photo.id);
      runInAction(() => (this.answer.value = this.all.filter(({ id }) => id !== photo.id)));
      this.services.notices.show({ title: catalogText('app.photoDeleted'), tone: 'success' });
    });
  }

  /** A photo without a time keeps its own name. */
  private fileName({ name, time }: Photo): string {
    return time
      ? datedFileName(this.objectName, time, fileEnding(name) ?? '.jpg')
      : cleanFileName(fileEnding(name) ? name : `${name}.jpg`);
  }

  private async run(photo: Photo, work: 'save' | 'remove', failed: string, run: () => Promise<void>): Promise<void> {
    if (this.isBusy(photo, work)) return;
    const key = `${work} ${photo.id}`;
    this.busy.add(key);
    try {
      await run();
    } catch (failure) {
      if (!(failure instanceof StaleAnswer)) this.services.notices.show({ title: catalogText(failed), tone: 'error' });
    } finally {
      runInAction(() => this.busy.delete(key));
    }
  }
}
