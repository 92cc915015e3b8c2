import { makeAutoObservable, runInAction } from 'mobx';
import type { App } from '../../../core/app';
import { adoptEmail } from '../../../core/auth/adoptEmail';
import type { JsonMap } from '../../../core/json/json';
import { mergeChanges } from '../../../core/json/merge';
import { readJsonPath } from '../../../core/json/read';
import { Loading } from '../../../core/loading';
import { attempt } from '../../../core/settings/storing';

type ProfileValues = Record<'email' | 'name' | 'phone', string>;

/** The user's profile in the old cabinet, while it is being edited. */
export class Profile {
  /** Loads the profile. The value is the user's number for support: "1234 5678". */
  readonly loading = new Loading(() => this.load());
  name = '';
  email = '';
  phone = '';
  /** The values that the cloud sent when the page was opened. */
  private loadedValues: ProfileValues | undefined;
  /** What the user has typed since the last load began. A load discards only earlier edits. */
  private newEdits: Partial<ProfileValues> = {};

  constructor(private readonly app: Pick<App, 'access' | 'oldCabinet' | 'session' | 'platform' | 'settings'>) {
    makeAutoObservable<Profile, 'loadedValues' | 'newEdits' | 'app'>(this, {
      loading: false,
      loadedValues: false,
      newEdits: false,
      app: false,
    });
  }

  change(values: Partial<ProfileValues>): void {
    Object.assign(this, values);
    Object.assign(this.newEdits, values);
  }

  async save(): Promise<void> {
    const { email, name, phone } = this;
    // The cloud takes all three values, and the unedited ones may have changed elsewhere.
    const params = mergeChanges(this.loadedValues, { email, name, phone }, valuesIn(await this.fetchProfile()));
    await this.app.oldCabinet.legacyRequest('user/change_settings', { params, quiet: 'exceptSessionEnd' });
    void attempt('New address not asked for: ', () => this.fetchProfile());
  }

  close(): void {
    this.loading.close();
  }

  private async load(): Promise<string> {
    this.newEdits = {};
    const profile = await this.fetchProfile();
    this.loadedValues = valuesIn(profile);
    runInAction(() => Object.assign(this, this.loadedValues, this.newEdits));
    return textIn(profile, 'user_number').replace(/^(.{4})(.+)$/, '$1 $2');
  }

  /** Also adopts a new e-mail address for this phone's account. */
  private async fetchProfile(): Promise<JsonMap> {
    const profile = await this.app.oldCabinet.legacyRequest('user/get_settings', { quiet: 'exceptSessionEnd' });
    this.adoptReportedEmail(valuesIn(profile).email);
    return profile;
  }

  /** A new address may have to be confirmed, so it is adopted only once the cloud reports it. */
  private adoptReportedEmail(email: string) {
    const { session } = this.app;
    if (email && session.isOwn && !session.isAccount(email))
      void attempt('New address not adopted: ', () => adoptEmail(this.app, email));
  }
}

function valuesIn(answer: JsonMap): ProfileValues {
  return {
    email: readJsonPath(['email'], answer, 'text') ?? '',
    name: readJsonPath(['name'], answer, 'text') ?? '',
    phone: textIn(answer, 'phone'),
  };
}

const textIn = (answer: JsonMap, key: string) => String(answer[key] ?? '');
