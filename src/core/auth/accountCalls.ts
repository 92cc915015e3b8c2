import type { Access } from '../api/access';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { JsonMap } from '../json/json';
import { sessionEndOptions } from './bearer';
import { rethrowAsPasswordDoubt } from './credentials';

interface Clients {
  access: Access;
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
}

/** Changes the account's password, or deletes the account. Passwords are never logged or shown. */
export class AccountCalls {
  constructor(private readonly clients: Clients) {}

  async changePassword(oldPassword: string, newPassword: string): Promise<void> {
    const params = { old: oldPassword, new: newPassword };
    await this.requestSessionEnd('users/password', 'POST', params).catch(rethrowAsPasswordDoubt);
  }

  async changeOldPassword(oldPassword: string, newPassword: string, repeatedPassword: string): Promise<void> {
    const params = { old_password: oldPassword, password: newPassword, password_confirmation: repeatedPassword };
    await this.clients.oldCabinet
      .legacyRequest('user/change_password', { params, secret: true, quiet: 'exceptSessionEnd' })
      .catch(rethrowAsPasswordDoubt);
  }

  async deleteAccount(password: string): Promise<void> {
    await this.requestSessionEnd('users', 'DELETE', { password });
  }

  async deleteOldAccount(): Promise<void> {
    await this.clients.oldCabinet.legacyRequest('v1/users/account', {
      method: 'DELETE',
      version: 1,
      quiet: 'exceptSessionEnd',
    });
  }

  private async requestSessionEnd(path: string, method: string, params: JsonMap) {
    const { access, newCabinet } = this.clients;
    await newCabinet.accountRequest(path, { method, params, ...sessionEndOptions(access) });
  }
}
