import type { OperationLevel, OperationLog } from '../log/operationLog';

/** A command as the operation log records it. */
export interface LoggedCommand {
  readonly operationId: string;
  readonly objectId: number;
  readonly code: number | undefined;
  /** Whether another client has sent the command. */
  readonly isForeign: boolean;
  /** The session of the log in which the command began, and the time by `performance.now()`. */
  readonly session: number;
  readonly begun: number;
  /** The cloud's id for the command, once it is known. */
  id?: string;
}

/** Writes the steps of all commands into the operation log. */
export class CommandLog {
  constructor(private readonly operations: OperationLog) {}

  begin(objectId: number, code: number | undefined, isForeign = false): LoggedCommand {
    const { session } = this.operations;
    return { operationId: this.operations.newId(), objectId, code, isForeign, session, begun: performance.now() };
  }

  add(
    event: string,
    command: LoggedCommand,
    outcome: { code?: number; stage?: 'http' | 'result'; cause?: string } = {},
    level: OperationLevel = 'info',
  ): void {
    const { operationId, objectId, code, isForeign, session, begun, id } = command;
    const details = {
      object_id: objectId,
      command: code,
      operation_id: operationId,
      command_id: id !== undefined && /^[\w.:-]{1,128}$/.test(id) ? id : undefined,
      duration_ms: Math.round(performance.now() - begun),
      foreign: isForeign,
      ...outcome,
    };
    this.operations.record('command', event, details, { level, session });
  }
}
