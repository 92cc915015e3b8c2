import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';

/** What a user does to the account itself. No password typed for it is logged or shown. */
export class AccountCalls {
  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly oldCabinet: OldCabinetClient,
  ) {}

  async changePassword(old: string, wanted: string): Promise<void> {
    await this.newCabinet.v3Call('users/password', 'POST', { old, new: wanted }, { secret: true });
  }

  async changeOldPassword(old: string, wanted: string, repeated: string): Promise<void> {
    const params = { old_password: old, password: wanted, password_confirmation: repeated };
    await this.oldCabinet.legacyRequest('user/change_password', { params, secret: true, isRepeated: true });
  }

  async deleteAccount(password: string): Promise<void> {
    await this.newCabinet.v3Call('users', 'DELETE', { password }, { secret: true });
  }

  async deleteOldAccount(): Promise<void> {
    await this.oldCabinet.legacyRequest('v1/users/account', { method: 'DELETE', version: 1, isRepeated: true });
  }
}
