import { compareStructural as isEqual, makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import type { ContactsControl } from '../../core/catalog/controls';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { type Contact, phoneProblem, readContacts, writeContacts } from './contacts';

const isSame = (one: readonly Contact[], other: readonly Contact[]) =>
  isEqual(writeContacts(one), writeContacts(other));

/** A controller's contacts while they are edited. They are saved together, and only what comes back counts as saved. */
export class ContactsDraft {
  contacts: readonly Contact[];
  error: string | undefined = undefined;
  private saved: readonly Contact[];
  /** What was sent and hasn't come back. */
  private awaited: JsonMap | undefined = undefined;
  private isSending = false;
  private unwatch: (() => void) | undefined;

  constructor(
    private readonly object: CloudObject,
    private readonly control: ContactsControl,
  ) {
    this.contacts = this.saved = this.stored;
    makeAutoObservable<ContactsDraft, 'object' | 'control' | 'saved' | 'awaited' | 'unwatch' | 'stored'>(this, {
      contacts: observableRef,
      saved: observableRef,
      awaited: observableRef,
      object: false,
      control: false,
      unwatch: false,
      stored: false,
      isBusy: false,
      isEditable: false,
      canSave: false,
    });
  }

  get isBusy(): boolean {
    return this.isSending || this.awaited !== undefined || this.binding.isBusy;
  }

  get isEditable(): boolean {
    return this.binding.isEnabled && !this.isBusy;
  }

  get isChanged(): boolean {
    return !isSame(this.contacts, this.saved);
  }

  get hasProblem(): boolean {
    return this.contacts.some(phoneProblem);
  }

  get canSave(): boolean {
    return this.isEditable && this.isChanged && !this.hasProblem;
  }

  open(): void {
    this.unwatch = reaction(
      () => this.object.revision,
      () => this.follow(),
    );
  }

  close(): void {
    this.unwatch?.();
    this.unwatch = undefined;
  }

  change(slot: number, changes: Partial<Contact>): void {
    if (!this.isEditable) return;
    this.contacts = this.contacts.map((contact) => (contact.slot === slot ? { ...contact, ...changes } : contact));
    this.error = undefined;
  }

  discard(): void {
    this.contacts = this.saved;
    this.error = undefined;
  }

  async save(): Promise<void> {
    if (!this.canSave) return;
    const contacts = writeContacts(this.contacts);
    this.contacts = readContacts(contacts, this.control.channels);
    this.awaited = contacts;
    this.isSending = true;
    this.error = undefined;
    const { control } = this.object;
    const isSent = await this.binding.send(contacts).then(
      () => true,
      (failure: unknown) => {
        // The error can't be seen any more.
        if (!this.unwatch) control?.tellUnsaved(failure);
        return false;
      },
    );
    runInAction(() => {
      this.isSending = false;
      if (!isSent) this.fail();
      this.follow();
    });
  }

  private get binding() {
    return bindControl(this.object, this.control);
  }

  /** What the object holds, without changes on their way. */
  private get stored(): readonly Contact[] {
    return readContacts(this.object.storedValueAt(this.control.path), this.control.channels);
  }

  /** Takes over what the object reports, unless the user is editing it. */
  private follow(): void {
    const { stored, awaited } = this;
    if (awaited && !this.isSending && !this.binding.isBusy) {
      if (isEqual(writeContacts(stored), awaited)) this.contacts = stored;
      else this.fail();
      this.awaited = undefined;
    } else if (!awaited && !this.isChanged) this.contacts = stored;
    this.saved = stored;
  }

  private fail(): void {
    this.awaited = undefined;
    this.error = 'Ошибка при сохранении';
  }
}
