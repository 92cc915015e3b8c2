import { makeAutoObservable, runInAction } from 'mobx';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { Loading } from '../../../core/loading';

/** What the old cabinet knows of its user, as it is being edited. */
export class Profile {
  readonly answer = new Loading(() => this.read());
  name = '';
  email = '';
  phone = '';

  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>) {
    makeAutoObservable<Profile, 'oldCabinet'>(this, { answer: false, oldCabinet: false });
  }

  change(values: Partial<Pick<Profile, 'name' | 'email' | 'phone'>>): void {
    Object.assign(this, values);
  }

  async save(): Promise<void> {
    const { email, name, phone } = this;
    const params = { email, name, phone };
    await this.oldCabinet.legacyRequest('user/change_settings', { params, quiet: true });
  }

  close(): void {
    this.answer.close();
  }

  /** Gives the number by which support knows the user: "1234 5678". */
  private async read(): Promise<string> {
    const answer = await this.oldCabinet.legacyRequest('user/get_settings', { quiet: true });
    runInAction(() => {
      this.name = readJsonPath(['name'], answer, 'text') ?? '';
      this.email = readJsonPath(['email'], answer, 'text') ?? '';
      this.phone = wordsIn(answer, 'phone');
    });
    return wordsIn(answer, 'user_number').replace(/^(.{4})(.+)$/, '$1 $2');
  }
}

const wordsIn = (answer: JsonMap, key: string) => String(answer[key] ?? '');
