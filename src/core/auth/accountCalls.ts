import type { Access } from '../api/access';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { JsonMap } from '../json/json';
import { outliving } from './bearer';

interface Clients {
  access: Access;
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
}

/** Changes the account's password, or deletes the account. Passwords are never logged or shown. */
export class AccountCalls {
  constructor(private readonly clients: Clients) {}

  async changePassword(old: string, wanted: string): Promise<void> {
    await this.endSession('users/password', 'POST', { old, new: wanted });
  }

  async changeOldPassword(old: string, wanted: string, repeated: string): Promise<void> {
    const params = { old_password: old, password: wanted, password_confirmation: repeated };
    await this.clients.oldCabinet.legacyRequest('user/change_password', {
      params,
      secret: true,
      onlySessionNotice: true,
    });
  }

  async deleteAccount(password: string): Promise<void> {
    await this.endSession('users', 'DELETE', { password });
  }

  async deleteOldAccount(): Promise<void> {
    await this.clients.oldCabinet.legacyRequest('v1/users/account', {
      method: 'DELETE',
      version: 1,
      onlySessionNotice: true,
    });
  }

  private async endSession(path: string, method: string, params: JsonMap) {
    const { access, newCabinet } = this.clients;
    await newCabinet.accountRequest(path, { method, params, ...outliving(access) });
  }
}
