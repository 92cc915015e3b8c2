import { compareStructural, makeAutoObservable, runInAction } from 'mobx';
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
  isSaving = false;
  /** The values that the cloud sent last, or that were saved since. */
  private loadedValues: ProfileValues | undefined;

  constructor(
    private readonly app: Pick<App, 'access' | 'oldCabinet' | 'session' | 'platform' | 'settings' | 'foreground'>,
  ) {
    makeAutoObservable<Profile, 'loadedValues' | 'app'>(this, {
      loading: false,
      loadedValues: false,
      isUnsaved: false,
      app: false,
    });
  }

  change(values: Partial<ProfileValues>): void {
    Object.assign(this, values);
  }

  get isUnsaved(): boolean {
    return !this.isSaving && !compareStructural(this.loadedValues, this.typedValues);
  }

  async save(): Promise<void> {
    // The changes are sent even if the app goes to the background while the cloud's values are being fetched.
    const endWork = this.app.foreground.keepActive();
    this.isSaving = true;
    try {
      // The cloud takes all three values, and the unedited ones may have changed elsewhere.
      const params = mergeChanges(this.loadedValues, this.typedValues, valuesIn(await this.fetchProfile()));
      await this.app.oldCabinet.legacyRequest('user/change_settings', { params, quiet: 'exceptSessionEnd' });
      this.loadedValues = this.typedValues;
    } finally {
      runInAction(() => (this.isSaving = false));
      endWork();
    }
    void attempt('New address not asked for: ', () => this.fetchProfile());
  }

  close(): void {
    this.loading.close();
  }

  private get typedValues(): ProfileValues {
    const { email, name, phone } = this;
    return { email, name, phone };
  }

  private async load(): Promise<string> {
    const earlierValues = this.typedValues;
    const profile = await this.fetchProfile();
    this.loadedValues = valuesIn(profile);
    // A reload discards earlier edits, but not what the user has typed meanwhile.
    this.change(mergeChanges(earlierValues, this.typedValues, this.loadedValues)!);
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
