import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type JsonMap } from '../json/json';
import { accountKey } from './accountKey';
import { attempt, parseStored, Queue } from './storing';

const boardKey = 'last_board';

/**
 * The home's board from the last run: its view, and the names and places that a start shows until the cloud has sent the
 * board. They are removed with the account. No method ever rejects.
 */
export class LastBoard {
  /** As the last run left it. */
  outline: JsonMap | undefined;
  /** Whether another window has signed in or out, so that this one still shows the previous account. */
  private hasAccountChanged = false;
  private readonly queue = new Queue();

  constructor(private readonly preferences: Preferences) {
    preferences.onChangeElsewhere(accountKey, () => (this.hasAccountChanged = true));
  }

  async load(): Promise<void> {
    const text = await attempt('last board load failed: ', () => this.preferences.readText(boardKey));
    const stored = text === undefined ? undefined : parseStored(text);
    this.outline = isJsonMap(stored) ? stored : undefined;
  }

  keep(outline: JsonMap): Promise<void> {
    this.outline = outline;
    return this.queue.run(async () => {
      const write = () => this.preferences.write(boardKey, JSON.stringify(outline));
      if (this.outline === outline && !this.hasAccountChanged) await attempt('last board save failed: ', write);
    });
  }

  clear(): Promise<void> {
    this.outline = undefined;
    return this.queue.run(async () => {
      await attempt('last board remove failed: ', () => this.preferences.remove(boardKey));
    });
  }
}
