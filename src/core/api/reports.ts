import type { JsonMap } from '../json/json';
import type { Notice } from '../notices';
import type { Access } from './access';

/** What the clients tell the app. */
export interface ClientReports {
  notice(notice: Notice, seconds?: number): void;
  /** The cabinet no longer accepts the user's token. */
  tokenRefused(): void;
  accountMoved(answer: JsonMap): void;
}

/** Tells the app of a refused token once, however many calls meet it. */
export class TokenWatch {
  private toldEpoch = -1;

  constructor(
    private readonly access: Access,
    private readonly reports: ClientReports,
  ) {}

  refused() {
    if (this.toldEpoch === this.access.epoch) return;
    this.toldEpoch = this.access.epoch;
    this.reports.tokenRefused();
  }
}
