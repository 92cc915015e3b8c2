import { makeAutoObservable } from 'mobx';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import type { JsonMap } from '../../../core/json/json';
import { mergeChanges } from '../../../core/json/merge';
import { readJsonPath } from '../../../core/json/read';
import { Loading } from '../../../core/loading';

type Values = Record<'email' | 'name' | 'phone', string>;

/** What the old cabinet knows of its user, as it is being edited. */
export class Profile {
  readonly answer = new Loading(() => this.read());
  name = '';
  email = '';
  phone = '';
  /** As the cloud had them when the page was opened. */
  private known: Values | undefined;

  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>) {
    makeAutoObservable<Profile, 'known' | 'oldCabinet'>(this, { answer: false, known: false, oldCabinet: false });
  }

  change(values: Partial<Values>): void {
    Object.assign(this, values);
  }

  async save(): Promise<void> {
    const { email, name, phone } = this;
    // The cloud takes all three, and others may have been changed elsewhere.
    const params = mergeChanges(this.known, { email, name, phone }, valuesIn(await this.ask()));
    await this.oldCabinet.legacyRequest('user/change_settings', { params, isRepeated: true });
  }

  close(): void {
    this.answer.close();
  }

  /** Gives the number by which support knows the user: "1234 5678". */
  private async read(): Promise<string> {
    const answer = await this.ask();
    this.known = valuesIn(answer);
    this.change(this.known);
    return wordsIn(answer, 'user_number').replace(/^(.{4})(.+)$/, '$1 $2');
  }

  private ask(): Promise<JsonMap> {
    return this.oldCabinet.legacyRequest('user/get_settings', { isRepeated: true });
  }
}

function valuesIn(answer: JsonMap): Values {
  return {
    email: readJsonPath(['email'], answer, 'text') ?? '',
    name: readJsonPath(['name'], answer, 'text') ?? '',
    phone: wordsIn(answer, 'phone'),
  };
}

const wordsIn = (answer: JsonMap, key: string) => String(answer[key] ?? '');
