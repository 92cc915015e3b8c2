import { compareStructural, makeAutoObservable } from 'mobx';
import { incompletePhoneText } from '../../../controls/contacts/contacts';
import type { Foreground } from '../../../core/api/foreground';
import type { Notices } from '../../../core/notices';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { type PhoneUser, phoneUsersOf, readPhoneUser, savePhoneUser } from '../../../core/objects/old/phoneUsers';
import { problemText, typedPhone } from './phoneText';

interface EditorServices {
  notices: Notices;
  foreground: Pick<Foreground, 'beforePause'>;
}

/** Edits a phone user. Switches are sent at once, name and number when the user leaves the page or the app. */
export class PhoneUserEditor {
  /** The unsent name and number. */
  typedTexts: Partial<Pick<PhoneUser, 'name' | 'phone'>> = {};
  private stopListening = () => {};

  constructor(
    private readonly holder: ObjectHolder,
    private readonly slot: number,
    private readonly services: EditorServices,
  ) {
    makeAutoObservable<PhoneUserEditor, 'holder' | 'slot' | 'services' | 'stopListening'>(this, {
      holder: false,
      slot: false,
      services: false,
      stopListening: false,
    });
  }

  /** The phone user without the typed changes; undefined after the removal. */
  get storedUser(): PhoneUser | undefined {
    const user = phoneUsersOf(this.holder).find(({ slot }) => slot === this.slot);
    return user && readPhoneUser(user);
  }

  setTyped(typed: PhoneUserEditor['typedTexts']): void {
    Object.assign(this.typedTexts, typed);
  }

  open(): void {
    this.stopListening = this.services.foreground.beforePause(() => this.save());
  }

  close(): void {
    this.stopListening();
    this.save();
  }

  /** Sends the changes, if there are any. The stored values replace an empty name and an incomplete number. */
  save(switched: Partial<PhoneUser> = {}): void {
    const { storedUser, typedTexts } = this;
    if (!storedUser) return;
    const name = typedTexts.name?.trim() ?? storedUser.name;
    const phone = typedTexts.phone === undefined ? storedUser.phone : typedPhone(typedTexts.phone);
    const hasTyped = name !== storedUser.name || phone !== storedUser.phone;
    const problem = hasTyped && problemText({ name, phone }, storedUser.phone);
    if (problem) this.services.notices.show({ title: problem, tone: 'error' });
    const user = {
      ...storedUser,
      ...switched,
      name: name || storedUser.name,
      phone: incompletePhoneText(phone) ? storedUser.phone : phone,
    };
    // Otherwise the sent texts would overwrite a later change from another phone.
    if (!problem) this.typedTexts = {};
    if (compareStructural(user, storedUser)) return;
    void savePhoneUser(this.holder, this.slot, user).then((isTaken) => {
      // After a failure, the page still shows what the user has typed, and sends it again later.
      if (!isTaken) this.setTyped({ ...typedTexts, ...this.typedTexts });
    });
  }
}
