import { exportedRecord, type OperationRecord, type OperationScope } from '../../core/log/operationLog';
import { translate } from '../../core/texts/translate';

export const scopes: readonly OperationScope[] = ['http', 'command', 'sse'];

const maxExport = 512 * 1024;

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

export function resultText({ details: { code, command } }: OperationRecord): string {
  const name =
    code === undefined
      ? 'missing'
      : code === 0x40002 && command === 0
        ? 'unchanged'
        : typeof code === 'number' && Object.hasOwn(results, code)
          ? results[code]
          : 'unknown';
  return translate(`diagnostics.result.${name}`);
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
  const lasted = duration_ms !== undefined && translate('diagnostics.duration', orDash(duration_ms));
  return [...parts, lasted].filter((part) => part !== undefined && part !== false).join(' · ');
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
  const wanted = search.trim().toLowerCase();
  const textOf = (record: OperationRecord) =>
    [eventText(record), summaryOf(record), ...Object.values(record.details), codeText(record.details.code)].join(' ');
  return records
    .toReversed()
    .filter(
      (record) =>
        (!scope || record.scope === scope) &&
        (!hasErrorsOnly || record.level === 'error') &&
        (!wanted || textOf(record).toLowerCase().includes(wanted)),
    );
}

/** JSON for support, oldest first. The oldest records are dropped above the size limit. */
export function exportRecords(records: readonly OperationRecord[]): string {
  let kept = records.toSorted((one, other) => one.sequence - other.sequence);
  const created_at = new Date().toISOString();
  for (;;) {
    const text = JSON.stringify({ format: 1, created_at, records: kept.map(exportedRecord) });
    if (!kept.length || new TextEncoder().encode(text).length <= maxExport) return text;
    kept = kept.slice(Math.ceil(kept.length / 10));
  }
}
