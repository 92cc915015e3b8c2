import { logLine } from '../log/logLine';
import type { OperationLevel, OperationLog } from '../log/operationLog';

const activityPause = 30_000;

/** Records one connection of a stream in the operation log and the debug console. */
export class StreamRecord {
  /** The stream's address, once it is known. */
  address?: string;
  status?: number;
  requestId?: string;
  private readonly session: number;
  private readonly startedAt = performance.now();
  private eventCount = 0;
  private activityRecordedAt = -Infinity;

  constructor(
    private readonly operations: OperationLog,
    private readonly path: string,
    private readonly id: string,
  ) {
    this.session = operations.session;
  }

  add(event: string, level: OperationLevel = 'info', failure?: unknown): void {
    const details = {
      connection_id: this.id,
      path: this.address ?? this.path,
      request_id: this.requestId,
      status: this.status,
      duration_ms: Math.round(performance.now() - this.startedAt),
      event_count: this.eventCount,
      cause: failure instanceof Error ? failure.name : undefined,
    };
    this.operations.record('sse', event, details, { level, session: this.session });
  }

  /** Counts an event with data. The activity is recorded at most once in 30 s. */
  countEvent(): void {
    this.eventCount++;
    const now = performance.now();
    if (now - this.activityRecordedAt < activityPause) return;
    this.activityRecordedAt = now;
    this.add('sseActivity');
  }

  log(text: string): void {
    logLine(`--sse-- ${this.path}   ${text}`);
  }
}
