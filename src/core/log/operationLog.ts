import { createAtom } from 'mobx';

export type OperationScope = 'http' | 'command' | 'sse';
export type OperationLevel = 'info' | 'warning' | 'error';

export interface OperationRecord {
  /** 1 for the first of the run. */
  readonly sequence: number;
  readonly time: Date;
  readonly scope: OperationScope;
  readonly level: OperationLevel;
  readonly event: string;
  readonly details: OperationDetails;
}

export type OperationDetails = Readonly<Record<string, boolean | number | string>>;

const maxRecords = 1000;
const maxBytes = 512 * 1024;
const maxText = 160;

const allowedDetails = new Set(
  (
    'operation_id connection_id method path status duration_ms request_id object_id command command_id code ' +
    'api_code cause foreign stage event_count server'
  ).split(' '),
);

const knownSegments = new Set(
  (
    'api v0 v1 v2 v3 sse devices programs objects command commands settings list users admins login logout auth ' +
    'token email password confirm registration register reset restore qr widgets workspaces dashboards projects ' +
    'filters journal journals push notifications monitoring tables rows columns charts graph graphs history data ' +
    'state status metadata sharing access friends backups backup files photo cameras systems links types events ' +
    'logs frontend appearance tariffs account accounts search hierarchy flat'
  ).split(' '),
);

const encoder = new TextEncoder();

/** Records what the network layers do for this account, without identifiers, for support. Observable. */
export class OperationLog {
  private storedRecords: { record: OperationRecord; bytes: number }[] = [];
  private bytes = 0;
  private droppedCount = 0;
  private sequence = 0;
  private operationCount = 0;
  private currentSession = 0;
  private readonly changes = createAtom('OperationLog');
  private isReportWaiting = false;

  /** Grows with every account. An operation that began under an older one is no longer recorded. */
  get session(): number {
    return this.currentSession;
  }

  /** Oldest first. */
  get records(): OperationRecord[] {
    this.changes.reportObserved();
    return this.storedRecords.map(({ record }) => record);
  }

  get totalBytes(): number {
    this.changes.reportObserved();
    return this.bytes;
  }

  /** How many records were dropped for newer ones since the log was cleared. */
  get dropped(): number {
    this.changes.reportObserved();
    return this.droppedCount;
  }

  /** An id for one operation, such as a request, a command or a stream's connection. */
  newId(): string {
    return `op-${++this.operationCount}`;
  }

  /** A "path" can be a whole address; only its pattern is kept. */
  record(
    scope: OperationScope,
    event: string,
    details: Record<string, unknown> = {},
    { level = 'info', session }: { level?: OperationLevel; session?: number } = {},
  ): void {
    if (session !== undefined && session !== this.currentSession) return;
    const record: OperationRecord = {
      sequence: ++this.sequence,
      time: new Date(),
      scope,
      level,
      event,
      details: withoutIdentifiers(details),
    };
    const bytes = encoder.encode(JSON.stringify(exportedRecord(record))).length;
    if (bytes > maxBytes) return;
    this.storedRecords.push({ record, bytes });
    this.bytes += bytes;
    while (this.storedRecords.length > maxRecords || this.bytes > maxBytes) {
      this.bytes -= this.storedRecords.shift()!.bytes;
      this.droppedCount++;
    }
    this.notifyObservers();
  }

  clear(): void {
    this.storedRecords = [];
    this.bytes = 0;
    this.droppedCount = 0;
    this.notifyObservers();
  }

  startSession(): void {
    this.currentSession++;
    this.clear();
  }

  /** Notifies observers once per tick. */
  private notifyObservers(): void {
    if (this.isReportWaiting) return;
    this.isReportWaiting = true;
    queueMicrotask(() => {
      this.isReportWaiting = false;
      this.changes.reportChanged();
    });
  }
}

/** The form in which a record is sent to support. */
export function exportedRecord({ time, scope, level, event, details }: OperationRecord) {
  return { time: time.toISOString(), scope, level, event, details };
}

function withoutIdentifiers(details: Record<string, unknown>): OperationDetails {
  const safeDetails: Record<string, boolean | number | string> = {};
  for (const [key, value] of Object.entries(details)) {
    if (!allowedDetails.has(key)) continue;
    if (typeof value === 'string') safeDetails[key] = shortened(key === 'path' ? pathPattern(value) : value);
    else if (typeof value === 'boolean' || Number.isInteger(value)) safeDetails[key] = value as boolean | number;
  }
  return safeDetails;
}

function shortened(text: string): string {
  return text.length > maxText ? `${text.slice(0, maxText - 1)}…` : text;
}

function pathPattern(address: string): string {
  const path = address.replace(/^[a-z]+:\/\/[^/?#]*|[?#].*$/gis, '');
  const segments = path.split('/').filter(Boolean).slice(0, 16);
  return `/${segments.map((segment) => (knownSegments.has(segment) ? segment : ':id')).join('/')}`;
}
