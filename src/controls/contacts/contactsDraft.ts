import { compareStructural as isEqual, makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Foreground } from '../../core/api/foreground';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import type { ContactsControl } from '../../core/catalog/controls';
import { mergeChanges } from '../../core/json/merge';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { type Contact, phoneProblem, readContacts, writeContacts } from './contacts';

const isSame = (one: readonly Contact[], other: readonly Contact[]) =>
  isEqual(writeContacts(one), writeContacts(other));

const bySlot = (contacts: readonly Contact[]) =>
  Object.fromEntries(contacts.map((contact) => [contact.slot, { ...contact }]));

/** A controller's contacts while they are edited. They are saved together, and only what comes back counts as saved. */
export class ContactsDraft {
  contacts: readonly Contact[];
  error: string | undefined = undefined;
  /** A save waits for what others have changed while the app was away: all contacts go out. */
  isWaiting = false;
  private saved: readonly Contact[];
  /** Where a save is that hasn't come back. */
  private saving: 'sending' | 'sent' | undefined = undefined;
  private unwatch: (() => void) | undefined;

  constructor(
    private readonly object: CloudObject,
    private readonly control: ContactsControl,
    private readonly foreground: Pick<Foreground, 'keepActive'>,
  ) {
    this.contacts = this.saved = this.stored;
    makeAutoObservable<ContactsDraft, 'object' | 'control' | 'foreground' | 'saved' | 'unwatch' | 'stored'>(this, {
      contacts: observableRef,
      saved: observableRef,
      object: false,
      control: false,
      foreground: false,
      unwatch: false,
      stored: false,
      isBusy: false,
      isEditable: false,
      isOpen: false,
      canSave: false,
    });
  }

  get isBusy(): boolean {
    return this.saving !== undefined || this.binding.isBusy;
  }

  get isEditable(): boolean {
    return this.binding.isEnabled && !this.isBusy;
  }

  get isChanged(): boolean {
    return !isSame(this.contacts, this.saved);
  }

  /** The cloud hasn't answered yet. What becomes of the changes after that is told by the object itself. */
  get isSending(): boolean {
    return this.saving === 'sending';
  }

  /** Nothing has taken the changes yet. */
  get isUnsaved(): boolean {
    return this.isChanged && !this.saving;
  }

  get hasProblem(): boolean {
    return this.contacts.some(phoneProblem);
  }

  get canSave(): boolean {
    return this.isEditable && this.isChanged && !this.hasProblem;
  }

  get isOpen(): boolean {
    return this.unwatch !== undefined;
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
    const news = this.object.control?.news;
    if (news) await this.hear(news);
    if (!this.canSave) return;
    const contacts = writeContacts(this.contacts);
    this.contacts = readContacts(contacts, this.control.channels);
    this.saving = 'sending';
    this.error = undefined;
    const { control } = this.object;
    const isSent = await this.binding.send(contacts).then(
      () => true,
      (failure: unknown) => {
        // The error can't be seen any more.
        if (!this.isOpen) control?.tellUnsaved(failure);
        return false;
      },
    );
    runInAction(() => {
      this.saving = isSent ? 'sent' : undefined;
      if (!isSent) this.fail();
      this.follow();
    });
  }

  private async hear(news: Promise<void>): Promise<void> {
    // Whoever puts the phone away now has saved them. The app counts as in front until they are on their way.
    const endWork = this.foreground.keepActive();
    this.isWaiting = true;
    await news;
    runInAction(() => (this.isWaiting = false));
    endWork();
  }

  private get binding() {
    return bindControl(this.object, this.control);
  }

  /** What the object holds, without changes on their way. */
  private get stored(): readonly Contact[] {
    return readContacts(this.object.storedValueAt(this.control.path), this.control.channels);
  }

  /** What the user hasn't touched follows the object; a save that is on its way is awaited first. */
  private follow(): void {
    const { contacts, saved, stored, saving } = this;
    if (saving === 'sending' || (saving && this.binding.isBusy)) return;
    const merged = mergeChanges(bySlot(saved), bySlot(contacts), bySlot(stored))!;
    this.contacts = Object.values(merged);
    if (saving && !isSame(this.contacts, stored)) this.fail();
    this.saved = stored;
    this.saving = undefined;
  }

  private fail(): void {
    this.error = translate('Ошибка при сохранении');
  }
}
