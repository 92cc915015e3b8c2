import { compareStructural, makeAutoObservable } from 'mobx';
import { incompletePhoneText } from '../../../controls/contacts/contacts';
import type { Foreground } from '../../../core/api/foreground';
import type { Notices } from '../../../core/notices';
import type { ObjectHolder } from '../../../core/objects/objectHolder';
import { type PhoneUser, phoneUsersOf, readPhoneUser, savePhoneUser } from '../../../core/objects/phoneUsers';
import { isTyping } from '../../../ui/fields/isTyping';
import { missingText, typedPhone } from './phoneText';

interface EditorServices {
  notices: Notices;
  foreground: Pick<Foreground, 'beforePause'>;
}

type Typed = Partial<Pick<PhoneUser, 'name' | 'phone'>>;

/** Edits a phone user. Switches are sent at once, name and number when the user leaves the page or the app. */
export class PhoneUserEditor {
  typed: Typed = {};
  /** The value of `typed` when a field last lost the focus. */
  private completed: Typed = {};
  private stopListening = () => {};

  constructor(
    private readonly holder: ObjectHolder,
    private readonly slot: number,
    private readonly services: EditorServices,
  ) {
    makeAutoObservable<PhoneUserEditor, 'completed' | 'holder' | 'slot' | 'services' | 'stopListening'>(this, {
      completed: false,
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

  type(typed: Typed): void {
    Object.assign(this.typed, typed);
  }

  endTyping(): void {
    this.completed = { ...this.typed };
  }

  dropTyping(): void {
    this.typed = { ...this.completed };
  }

  open(): void {
    // A half-typed text isn't sent, but stays in its field.
    this.stopListening = this.services.foreground.beforePause(() =>
      this.save({}, isTyping() ? this.completed : this.typed),
    );
  }

  close(): void {
    this.stopListening();
    // Navigation can close the page in the middle of typing, and half a number can't be called.
    this.dropTyping();
    this.save();
  }

  /** Sends the changes, if there are any. The stored values replace an empty name and an incomplete number. */
  save(switched: Partial<PhoneUser> = {}, typed = this.typed): void {
    const { stored } = this;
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
    if (missing) return;
    // Texts that were sent are cleared, so that they can't overwrite a later change from another phone.
    for (const field of ['name', 'phone'] as const) if (this.typed[field] === typed[field]) delete this.typed[field];
    this.completed = {};
  }
}
