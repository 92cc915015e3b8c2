import { compareStructural as isEqual, makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Foreground } from '../../core/api/foreground';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import type { ContactsControl } from '../../core/catalog/controls';
import { mergeChanges } from '../../core/json/merge';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { type Contact, phoneProblem, readContacts, writeContacts } from './contacts';

const areSame = (one: readonly Contact[], other: readonly Contact[]) =>
  isEqual(writeContacts(one), writeContacts(other));

const bySlot = (contacts: readonly Contact[]) =>
  Object.fromEntries(contacts.map((contact) => [contact.slot, { ...contact }]));

/**
 * The unsaved edits of a controller's contacts. They are saved together, and count as saved once the controller reports
 * them.
 */
export class ContactsDraft {
  contacts: readonly Contact[];
  error: string | undefined = undefined;
  /** Whether a save waits for what others changed while the app was in the background, so as not to undo it. */
  isWaiting = false;
  /** The controller's contacts to which the user's edits apply. */
  private baseContacts: readonly Contact[];
  /** Whether the controller hasn't confirmed a save yet. */
  private isSaving = false;
  private unwatch = () => {};

  constructor(
    private readonly object: CloudObject,
    private readonly control: ContactsControl,
    private readonly foreground: Pick<Foreground, 'keepActive'>,
  ) {
    this.contacts = this.baseContacts = this.reportedContacts;
    makeAutoObservable<
      ContactsDraft,
      'object' | 'control' | 'foreground' | 'baseContacts' | 'unwatch' | 'reportedContacts'
    >(this, {
      contacts: observableRef,
      baseContacts: observableRef,
      object: false,
      control: false,
      foreground: false,
      unwatch: false,
      reportedContacts: false,
      isBusy: false,
      isEditable: false,
      canSave: false,
    });
  }

  get isBusy(): boolean {
    return this.isSaving || this.binding.isBusy;
  }

  get isEditable(): boolean {
    return this.binding.isEnabled && !this.isBusy;
  }

  get isChanged(): boolean {
    return !areSame(this.contacts, this.baseContacts);
  }

  /** Whether there are changes that aren't being saved. */
  get isUnsaved(): boolean {
    return this.isChanged && !this.isSaving;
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
      () => this.followObject(),
    );
  }

  close(): void {
    this.unwatch();
  }

  change(slot: number, changes: Partial<Contact>): void {
    if (!this.isEditable) return;
    this.contacts = this.contacts.map((contact) => (contact.slot === slot ? { ...contact, ...changes } : contact));
    this.error = undefined;
  }

  discard(): void {
    this.contacts = this.baseContacts;
    this.error = undefined;
  }

  /** Resolves once the cloud has accepted or refused the contacts, or to the reason why they can't be sent now. */
  async save(): Promise<string | undefined> {
    const awaitedCopy = this.object.control?.awaitedCopy;
    if (awaitedCopy) await this.waitForUpdate(awaitedCopy);
    if (!this.canSave) {
      if (!this.isUnsaved) return undefined;
      return translate(this.hasProblem ? 'Проверьте номера телефонов в контактах' : 'Ошибка при сохранении');
    }
    const contacts = writeContacts(this.contacts);
    this.contacts = readContacts(contacts, this.control.channels);
    this.isSaving = true;
    this.error = undefined;
    const { control } = this.object;
    await this.binding.send(contacts).then(
      () => this.followObject(),
      (failure: unknown) => {
        control?.notifyUnsaved(failure);
        this.endSave();
      },
    );
    return undefined;
  }

  private async waitForUpdate(awaitedCopy: Promise<void>): Promise<void> {
    // Keeps the app active until the contacts are sent, even if the user leaves it.
    const endWork = this.foreground.keepActive();
    this.isWaiting = true;
    await awaitedCopy;
    runInAction(() => (this.isWaiting = false));
    endWork();
  }

  private get binding() {
    return bindControl(this.object, this.control);
  }

  /** The contacts as the controller reports them, without pending changes. */
  private get reportedContacts(): readonly Contact[] {
    return readContacts(this.object.storedValueAt(this.control.path), this.control.channels);
  }

  /** Merges an update of the object. During a save, updates wait until no command changes the contacts any more. */
  private followObject(): void {
    if (!this.isSaving) this.mergeUpdate();
    else if (!this.binding.isBusy) this.endSave();
  }

  private endSave(): void {
    this.isSaving = false;
    this.mergeUpdate();
    if (this.isChanged) this.error = translate('Ошибка при сохранении');
  }

  /** Three-way merge of the user's edits with the contacts that the controller reports. */
  private mergeUpdate(): void {
    const { baseContacts, reportedContacts } = this;
    const merged = mergeChanges(bySlot(baseContacts), bySlot(this.contacts), bySlot(reportedContacts));
    this.contacts = Object.values(merged!);
    this.baseContacts = reportedContacts;
    // The controller has the contacts if only the answer to their save got lost.
    if (!this.isChanged) this.error = undefined;
  }
}
