import { makeAutoObservable } from 'mobx';
import type { App } from '../../../core/app';
import { adoptEmail } from '../../../core/auth/adoptEmail';
import type { JsonMap } from '../../../core/json/json';
import { mergeChanges } from '../../../core/json/merge';
import { readJsonPath } from '../../../core/json/read';
import { Loading } from '../../../core/loading';
import { attempt } from '../../../core/settings/storing';

type Values = Record<'email' | 'name' | 'phone', string>;

/** The user's profile in the old cabinet, while it is being edited. */
export class Profile {
  readonly answer = new Loading(() => this.read());
  name = '';
  email = '';
  phone = '';
  /** The values that the cloud sent when the page was opened. */
  private known: Values | undefined;

  constructor(private readonly app: Pick<App, 'access' | 'oldCabinet' | 'session' | 'platform' | 'settings'>) {
    makeAutoObservable<Profile, 'known' | 'app'>(this, { answer: false, known: false, app: false });
  }

  change(values: Partial<Values>): void {
    Object.assign(this, values);
  }

  async save(): Promise<void> {
    const { email, name, phone } = this;
    // The cloud takes all three values, and the unedited ones may have changed elsewhere.
    const params = mergeChanges(this.known, { email, name, phone }, valuesIn(await this.ask()));
    await this.app.oldCabinet.legacyRequest('user/change_settings', { params, onlySessionNotice: true });
    void attempt('New address not asked for: ', () => this.ask());
  }

  close(): void {
    this.answer.close();
  }

  /** Loads the profile. Returns the user's number for support: "1234 5678". */
  private async read(): Promise<string> {
    const answer = await this.ask();
    this.known = valuesIn(answer);
    this.change(this.known);
    return textIn(answer, 'user_number').replace(/^(.{4})(.+)$/, '$1 $2');
  }

  private async ask(): Promise<JsonMap> {
    const { oldCabinet, session } = this.app;
    const answer = await oldCabinet.legacyRequest('user/get_settings', { onlySessionNotice: true });
    const { email } = valuesIn(answer);
    // A new address may have to be confirmed, so it is adopted only once the cloud reports it.
    if (email && session.isOwn && !session.isAccount(email))
      void attempt('New address not adopted: ', () => adoptEmail(this.app, email));
    return answer;
  }
}

function valuesIn(answer: JsonMap): Values {
  return {
    email: readJsonPath(['email'], answer, 'text') ?? '',
    name: readJsonPath(['name'], answer, 'text') ?? '',
    phone: textIn(answer, 'phone'),
  };
}

const textIn = (answer: JsonMap, key: string) => String(answer[key] ?? '');
