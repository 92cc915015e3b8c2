import type { JsonMap } from '../json/json';
import type { Notice } from '../notices';
import type { Access } from './access';

/** How the clients report to the app. */
export interface ClientReports {
  notice(notice: Notice, seconds?: number): void;
  /** The cabinet no longer accepts the user's token. */
  tokenRefused(): void;
  accountMoved(answer: JsonMap): void;
}

/** Reports a refused token once, however many requests run into it. */
export class TokenWatch {
  private reportedEpoch = -1;

  constructor(
    private readonly access: Access,
    private readonly reports: ClientReports,
  ) {}

  reportRefusal() {
    if (this.reportedEpoch === this.access.epoch) return;
    this.reportedEpoch = this.access.epoch;
    this.reports.tokenRefused();
  }
}
