import type { Preferences } from '../../platform/preferences';
import { normaliseLogin } from './appSettings';
import { attempt } from './storing';

const boardKey = 'graphs.combined';
const ownerKey = 'graphs.combined.owner';

/**
 * The single graph board that old versions kept on the phone, without an owner. It belongs to the first of the phone's
 * own users who looks for it. No method ever rejects.
 */
export class CombinedBoard {
  constructor(private readonly preferences: Preferences) {}

  /** The JSON, if the board is this user's. */
  read(user: string): Promise<string | undefined> {
    return attempt('combined board load failed: ', async () => {
      const text = await this.preferences.readText(boardKey);
      if (text === undefined) return undefined;
      const owner = await this.preferences.readText(ownerKey);
      if (owner === undefined) await this.preferences.write(ownerKey, normaliseLogin(user));
      return owner === undefined || owner === normaliseLogin(user) ? text : undefined;
    });
  }

  /** The account has the board now. */
  async remove(): Promise<void> {
    await attempt('combined board removal failed: ', async () => {
      await this.preferences.remove(boardKey);
      await this.preferences.remove(ownerKey);
    });
  }

  /** The account's e-mail address has changed. */
  async rename(user: string, email: string): Promise<void> {
    await attempt('combined board owner rename failed: ', async () => {
      const owner = await this.preferences.readText(ownerKey);
      if (owner === normaliseLogin(user)) await this.preferences.write(ownerKey, normaliseLogin(email));
    });
  }
}
