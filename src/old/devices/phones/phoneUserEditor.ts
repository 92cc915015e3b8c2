import { compareStructural, makeAutoObservable } from 'mobx';
import { incompletePhoneText } from '../../../controls/contacts/contacts';
import type { Foreground } from '../../../core/api/foreground';
import type { Notices } from '../../../core/notices';
import type { ObjectHolder } from '../../../core/objects/objectHolder';
import { type PhoneUser, phoneUsersOf, readPhoneUser, savePhoneUser } from '../../../core/objects/phoneUsers';
import { missingText, typedPhone } from './phoneText';

interface EditorServices {
  notices: Notices;
  foreground: Pick<Foreground, 'beforePause'>;
}

/** Edits a phone user. Switches are sent at once, name and number when the user leaves the page or the app. */
export class PhoneUserEditor {
  /** The unsent name and number. */
  typed: Partial<Pick<PhoneUser, 'name' | 'phone'>> = {};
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
  get stored(): PhoneUser | undefined {
    const user = phoneUsersOf(this.holder).find(({ slot }) => slot === this.slot);
    return user && readPhoneUser(user);
  }

  type(typed: PhoneUserEditor['typed']): void {
    Object.assign(this.typed, typed);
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
    const { stored, typed } = this;
    if (!stored) return;
    const name = typed.name?.trim() ?? stored.name;
    const phone = typed.phone === undefined ? stored.phone : typedPhone(typed.phone);
    const hasTyped = name !== stored.name || phone !== stored.phone;
    const missing = hasTyped && missingText({ name, phone }, stored.phone);
    if (missing) this.services.notices.show({ title: missing, tone: 'error' });
    const user = {
      ...stored,
      ...switched,
      name: name || stored.name,
      phone: incompletePhoneText(phone) ? stored.phone : phone,
    };
    if (!compareStructural(user, stored)) void savePhoneUser(this.holder, this.slot, user);
    // Otherwise the sent texts would overwrite a later change from another phone.
    if (!missing) this.typed = {};
  }
}
