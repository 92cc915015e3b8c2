import { makeObservable, observableShallow, runInAction } from 'mobx';
import type { Files } from '../../platform/files';
import { writeDateText } from '../texts/dateText';
import { logLine } from './logLine';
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

  constructor(private readonly files: Files) {
    makeObservable(this, { list: observableShallow });
  }

  /** In the list at once, then in the file; never fails. */
  record(error: unknown): void {
    const record = { time: new Date(), error };
    runInAction(() => this.list.push(record));
    void this.write(record);
  }

  async readFile(): Promise<string> {
    const failure = "Couldn't read file";
    try {
      const file = await this.files.read(fileName);
      if (file) return await file.text();
    } catch (error) {
      logLine(error);
    }
    logLine(failure);
    return failure;
  }

  /** What the user sends to support; undefined when there is nothing to send. */
  async file(): Promise<File | undefined> {
    const found = await this.files.read(fileName);
    return found && new File([found], fileName, { type: 'text/plain' });
  }

  private async write({ time, error }: ErrorRecord): Promise<void> {
    try {
      const stack = (error instanceof Error && error.stack) || null;
      await this.files.append(fileName, `${writeDateText(time)}\r${maskSecrets(`${error}\r${stack}`)}\r\n\r\n`);
    } catch (failure) {
      logLine(`addExeption: не удалось записать errors.txt: ${failure}`);
    }
  }
}
