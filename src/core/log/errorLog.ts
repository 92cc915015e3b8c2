import { makeObservable, observableShallow, runInAction } from 'mobx';
import type { Files } from '../../platform/files';
import { attempt, Queue } from '../settings/storing';
import { writeDateText } from '../texts/dateText';
import { maskSecrets } from './mask';

export interface ErrorRecord {
  time: Date;
  error: unknown;
}

const fileName = 'errors.txt';

/** The errors of this run, and the file that keeps those of every run. */
export class ErrorLog {
  /** Oldest first. */
  readonly list: ErrorRecord[] = [];
  private readonly queue = new Queue();

  constructor(private readonly files: Files) {
    makeObservable(this, { list: observableShallow });
  }

  /** Adds to the list at once, then to the file. Never throws. */
  record(error: unknown): void {
    const record = { time: new Date(), error };
    runInAction(() => this.list.push(record));
    void this.queue.run(() => attempt('addExeption: не удалось записать errors.txt: ', () => this.write(record)));
  }

  /** The file that the user can send to support; undefined if there is none yet. */
  async file(): Promise<File | undefined> {
    const content = await this.files.read(fileName);
    return content && new File([content], fileName, { type: 'text/plain' });
  }

  private write({ time, error }: ErrorRecord): Promise<void> {
    const stack = (error instanceof Error && error.stack) || null;
    return this.files.append(fileName, `${writeDateText(time)}\r${maskSecrets(`${error}\r${stack}`)}\r\n\r\n`);
  }
}
