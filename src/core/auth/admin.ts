import { makeAutoObservable } from 'mobx';

/** The administrator's own sign-in, beside that of a user. */
export class AdminSession {
  token = '';

  constructor() {
    makeAutoObservable(this);
  }

  get isSignedIn(): boolean {
    return this.token !== '';
  }

  async signOut(): Promise<void> {
    this.token = '';
  }
}
