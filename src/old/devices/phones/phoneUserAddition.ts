import type { App } from '../../../core/app';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import {
  freeSlot,
  type PhoneUser,
  phoneUsersOf,
  reportedPhoneUser,
  savePhoneUser,
} from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';

/** After this long, the cloud reports what another phone has sent at the same moment. */
const reportDelay = 15_000;

const digitsOf = (phone = '') => phone.replace(/\D/g, '');

/** Adds a phone user to a free slot of the controller. The user can correct the entry and try again after a failure. */
export class PhoneUserAddition {
  /** The slots that were taken when the user began. */
  private readonly initialSlots: readonly number[];
  private readonly triedNumbers = new Set<string>();

  constructor(
    private readonly holder: ObjectHolder,
    private readonly app: Pick<App, 'notices' | 'foreground'>,
  ) {
    this.initialSlots = phoneUsersOf(holder).map(({ slot }) => slot);
  }

  /** Resolves to false, and tells the user why, if there is no free slot or the cloud refuses the entry. */
  async add(newUser: PhoneUser): Promise<boolean> {
    this.triedNumbers.add(digitsOf(newUser.phone));
    // Another phone may have just taken the free slot.
    await this.holder.reload();
    const slot = this.slotOfEarlierAttempt() ?? freeSlot(this.holder);
    if (slot === undefined) {
      this.app.notices.show({ title: translate('phones.full'), tone: 'error' });
      return false;
    }
    if (!(await savePhoneUser(this.holder, slot, newUser))) return false;
    void this.notifyIfReplaced(slot, newUser);
    return true;
  }

  /** The slot of an attempt that succeeded although its response was lost. */
  private slotOfEarlierAttempt(): number | undefined {
    const entry = phoneUsersOf(this.holder).find(
      ({ slot, phone }) => !this.initialSlots.includes(slot) && this.triedNumbers.has(digitsOf(phone)),
    );
    return entry?.slot;
  }

  /** Notifies the user if another phone has taken the slot at the same time: the controller keeps only one entry. */
  private async notifyIfReplaced(slot: number, newUser: PhoneUser): Promise<void> {
    const { holder, app } = this;
    await new Promise((resolve) => setTimeout(resolve, reportDelay));
    // The phone user may have been edited or removed on this phone since.
    const localUser = phoneUsersOf(holder).find((user) => user.slot === slot);
    await app.foreground.whenActive();
    const reportedUser = await holder.reload().then(
      () => reportedPhoneUser(holder, slot),
      () => undefined,
    );
    if (!localUser || !reportedUser) return;
    const isReplaced = [localUser, newUser].every(
      ({ name, phone }) => name !== reportedUser.name && digitsOf(phone) !== digitsOf(reportedUser.phone),
    );
    if (isReplaced)
      app.notices.show(
        { title: translate('phones.replaced', localUser.name), details: translate('phones.replacedBy'), tone: 'error' },
        10,
      );
  }
}
