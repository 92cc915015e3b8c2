import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type JsonMap } from '../json/json';
import { accountKey } from './accountKey';
import { attempt, parseStored, Queue } from './storing';

const key = 'last_board';

/**
 * What lay on the home's board, by name and place alone: a start shows it until the cloud has said how things are. It
 * goes with the account. Nothing here ever fails.
 */
export class LastBoard {
  /** As the last run left it. */
  outline: JsonMap | undefined;
  /** Another window has signed in or out: what this one still shows is of the account before. */
  private isOver = false;
  private readonly queue = new Queue();

  constructor(private readonly preferences: Preferences) {
    preferences.onChangeElsewhere(accountKey, () => (this.isOver = true));
  }

  async load(): Promise<void> {
    const text = await attempt('last board load failed: ', () => this.preferences.readText(key));
    const stored = text === undefined ? undefined : parseStored(text);
    this.outline = isJsonMap(stored) ? stored : undefined;
  }

  keep(outline: JsonMap): Promise<void> {
    this.outline = outline;
    return this.queue.run(async () => {
      const write = () => this.preferences.write(key, JSON.stringify(outline));
      if (this.outline === outline && !this.isOver) await attempt('last board save failed: ', write);
    });
  }

  clear(): Promise<void> {
    this.outline = undefined;
    return this.queue.run(async () => {
      await attempt('last board remove failed: ', () => this.preferences.remove(key));
    });
  }
}
