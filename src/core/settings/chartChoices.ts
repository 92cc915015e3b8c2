import type { Preferences } from '../../platform/preferences';
import { normaliseLogin } from './appSettings';
import { attempt } from './storing';

const hiddenLinesKey = (objectId: number) => `qelvo_chart_hidden_lines_${objectId}`;
const boardKey = 'graphs.combined';
const boardOwnerKey = 'graphs.combined.owner';

/** What the user chose on charts. Nothing here ever fails. */
export class ChartChoices {
  constructor(private readonly preferences: Preferences) {}

  /** Undefined when the user has never chosen: the chart's own rule holds then. */
  async hiddenLines(objectId: number): Promise<Set<number> | undefined> {
    const texts = await attempt('chart hidden lines load failed: ', () =>
      this.preferences.readTexts(hiddenLinesKey(objectId)),
    );
    return texts && new Set(texts.filter((text) => /^-?\d+$/.test(text)).map(Number));
  }

  async hideLines(objectId: number, lines: Set<number>): Promise<void> {
    const texts = [...lines].sort((a, b) => a - b).map(String);
    await attempt('chart hidden lines save failed: ', () => this.preferences.write(hiddenLinesKey(objectId), texts));
  }

  /**
   * The JSON of the one board that old versions kept on the phone. They knew no owners: it is of the first of the
   * phone's own users who asks.
   */
  combinedBoard(user: string): Promise<string | undefined> {
    return attempt('combined board load failed: ', async () => {
      const text = await this.preferences.readText(boardKey);
      if (text === undefined) return undefined;
      const owner = await this.preferences.readText(boardOwnerKey);
      if (owner === undefined) await this.preferences.write(boardOwnerKey, normaliseLogin(user));
      return owner === undefined || owner === normaliseLogin(user) ? text : undefined;
    });
  }

  /** The account has it now. */
  async removeCombinedBoard(): Promise<void> {
    await attempt('combined board removal failed: ', async () => {
      await this.preferences.remove(boardKey);
      await this.preferences.remove(boardOwnerKey);
    });
  }

  /** The account has another e-mail address. */
  async renameOwner(user: string, email: string): Promise<void> {
    await attempt('combined board owner rename failed: ', async () => {
      const owner = await this.preferences.readText(boardOwnerKey);
      if (owner === normaliseLogin(user)) await this.preferences.write(boardOwnerKey, normaliseLogin(email));
    });
  }
}
