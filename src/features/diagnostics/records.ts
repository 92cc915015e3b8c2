import { exportedRecord, type OperationRecord, type OperationScope } from '../../core/log/operationLog';
import { translate } from '../../core/texts/translate';

export const scopes: readonly OperationScope[] = ['http', 'command', 'sse'];

const maxExportBytes = 512 * 1024;

/** The controller has accepted settings that it can't check yet. */
const acceptedCode = 0x40002;
const settingsCommand = 0;

/** The results of commands by the controller's code. */
const results: Readonly<Record<number, string | undefined>> = {
  0: 'success',
  0x20001: 'timeout',
  0x20002: 'password',
  0x20003: 'notFound',
  0x20004: 'discarded',
  0x20005: 'already',
  0x20006: 'offline',
  0x20007: 'synchronizing',
  0x20008: 'notRegistered',
  0x20009: 'failed',
  0x2000a: 'battery',
  0x30001: 'busy',
};

export const eventText = ({ event }: OperationRecord): string => translate(`diagnostics.event.${event}`);

export const resultText = ({ details }: OperationRecord): string =>
  translate(`diagnostics.result.${resultName(details)}`);

function resultName({ code, command }: OperationRecord['details']): string {
  if (code === undefined) return 'missing';
  if (code === acceptedCode && command === settingsCommand) return 'unchanged';
  return (typeof code === 'number' && results[code]) || 'unknown';
}

export const codeText = (code: unknown): string =>
  Number.isInteger(code) ? `0x${(code as number).toString(16)}` : '—';

export const hasResult = ({ event }: OperationRecord): boolean =>
  event === 'commandResult' || event === 'commandUntrackedResult';

/** A one-line summary of a record. */
export function summaryOf(record: OperationRecord): string {
  const { scope, details } = record;
  const { method, path, status, object_id, command, command_id, code, event_count, duration_ms } = details;
  const parts = {
    http: () => [`${method} ${path}`, status !== undefined && `HTTP ${status}`],
    command: () => [
      translate('diagnostics.commandSummary', orDash(object_id), orDash(command)),
      hasResult(record) && `${resultText(record)} · ${codeText(code)}`,
      command_id,
    ],
    sse: () => [path, event_count !== undefined && translate('diagnostics.events', orDash(event_count))],
  }[scope]();
  const duration = duration_ms !== undefined && translate('diagnostics.duration', orDash(duration_ms));
  return [...parts, duration].filter((part) => part !== undefined && part !== false).join(' · ');
}

const orDash = (value: string | number | boolean | undefined) => String(value ?? '—');

export interface RecordFilter {
  scope?: OperationScope;
  hasErrorsOnly: boolean;
  search: string;
}

/** The records that match a filter, newest first. */
export function filterRecords(
  records: readonly OperationRecord[],
  { scope, hasErrorsOnly, search }: RecordFilter,
): OperationRecord[] {
  const searchText = search.trim().toLowerCase();
  const textOf = (record: OperationRecord) =>
    [eventText(record), summaryOf(record), ...Object.values(record.details), codeText(record.details.code)].join(' ');
  return records
    .toReversed()
    .filter(
      (record) =>
        (!scope || record.scope === scope) &&
        (!hasErrorsOnly || record.level === 'error') &&
        (!searchText || textOf(record).toLowerCase().includes(searchText)),
    );
}

/** JSON for support, oldest first. The oldest records are dropped above the size limit. */
export function exportRecords(records: readonly OperationRecord[]): string {
  let keptRecords = records.toSorted((one, other) => one.sequence - other.sequence);
  const created_at = new Date().toISOString();
  for (;;) {
    const text = JSON.stringify({ format: 1, created_at, records: keptRecords.map(exportedRecord) });
    if (!keptRecords.length || new TextEncoder().encode(text).length <= maxExportBytes) return text;
    keptRecords = keptRecords.slice(Math.ceil(keptRecords.length / 10));
  }
}
