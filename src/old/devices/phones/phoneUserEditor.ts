import { compareStructural, makeAutoObservable } from 'mobx';
import { partialText } from '../../../controls/contacts/contacts';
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

/** Changes one of those whom a controller calls: a switch at once, name and number when the page or the app is left. */
export class PhoneUserEditor {
  typed: Typed = {};
  /** As much of that as stood there when a field was last left. */
  private whole: Typed = {};
  private stopListening = () => {};

  constructor(
    private readonly holder: ObjectHolder,
    private readonly slot: number,
    private readonly services: EditorServices,
  ) {
    makeAutoObservable<PhoneUserEditor, 'whole' | 'holder' | 'slot' | 'services' | 'stopListening'>(this, {
      whole: false,
      holder: false,
      slot: false,
      services: false,
      stopListening: false,
    });
  }

  /** Undefined once he has been removed. */
  get stored(): PhoneUser | undefined {
    const user = phoneUsersOf(this.holder).find(({ slot }) => slot === this.slot);
    return user && readPhoneUser(user);
  }

  type(typed: Typed): void {
    Object.assign(this.typed, typed);
  }

  endTyping(): void {
    this.whole = { ...this.typed };
  }

  dropTyping(): void {
    this.typed = { ...this.whole };
  }

  open(): void {
    // What is half typed stays in its field.
    this.stopListening = this.services.foreground.beforePause(() =>
      this.save({}, isTyping() ? this.whole : this.typed),
    );
  }

  close(): void {
    this.stopListening();
    // An address may have taken the page away in the middle of a number: nobody could be called by half of it.
    this.dropTyping();
    this.save();
  }

  /** Sends nothing that is as it was. Who has no name or no whole number can't be called: he keeps the old one. */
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
      phone: partialText(phone) ? stored.phone : phone,
    };
    if (!compareStructural(user, stored)) void savePhoneUser(this.holder, this.slot, user);
    if (missing) return;
    // What has gone out isn't sent again: another phone may correct it meanwhile.
    for (const field of ['name', 'phone'] as const) if (this.typed[field] === typed[field]) delete this.typed[field];
    this.whole = {};
  }
}
