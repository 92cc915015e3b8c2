import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Preferences } from '../../platform/preferences';
import { readJsonPath } from '../json/read';
import { attempt, Queue } from './storing';

const maxCount = 3;

/** The objects that the user has last opened from a search, newest first. */
export class RecentSearches {
  ids: readonly number[] = [];
  private readonly key: string;
  private isRead = false;
  private readonly queue = new Queue();

  /** Each account of each server has a list of its own. */
  constructor(
    private readonly preferences: Pick<Preferences, 'readTexts' | 'write' | 'remove'>,
    private readonly address: string,
    email: string,
  ) {
    this.key = keyOf(address, email);
    makeAutoObservable<RecentSearches, 'preferences' | 'address' | 'key' | 'queue' | 'isRead' | 'read'>(this, {
      ids: observableRef,
      preferences: false,
      address: false,
      key: false,
      queue: false,
      isRead: false,
      read: false,
    });
  }

  async load(): Promise<void> {
    await this.queue.run(() => attempt('recent searches load failed: ', () => this.read()));
  }

  async add(id: number): Promise<void> {
    this.ids = newest([id, ...this.ids]);
    await this.queue.run(() =>
      attempt('recent searches save failed: ', async () => {
        // Stored ids that haven't been read yet would be lost.
        if (!this.isRead) await this.read();
        await this.preferences.write(this.key, this.ids.map(String));
      }),
    );
  }

  /** The account's e-mail address has changed. */
  async rename(email: string): Promise<void> {
    await attempt('recent searches rename failed: ', async () => {
      const texts = await this.preferences.readTexts(this.key);
      if (!texts) return;
      await this.preferences.write(keyOf(this.address, email), texts);
      await this.preferences.remove(this.key);
    });
  }

  private async read(): Promise<void> {
    const texts = await this.preferences.readTexts(this.key);
    const stored = (readJsonPath([], texts ?? null, 'integers') ?? []).filter((id) => id > 0);
    this.isRead = true;
    // Objects that were opened meanwhile are newer.
    runInAction(() => (this.ids = newest([...this.ids, ...stored])));
  }
}

const newest = (ids: readonly number[]) => [...new Set(ids)].slice(0, maxCount);
const keyOf = (address: string, email: string) =>
  `v2.search.recent.${encodeURIComponent(address)}.${encodeURIComponent(email)}`;
