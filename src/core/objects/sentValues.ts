import { compareStructural as isEqual } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { applyPatch, parsePatchPath, type PatchOperation, patchTargetKeyPath } from '../json/patches';
import { valueIn } from '../json/read';
import { deepCopyJson } from '../json/write';

/**
 * What the cloud has reported for the path of a sent value: `unchanged` if a full copy still had the value from before,
 * `replaced` if there was another one. That one counts from then on.
 */
type Report = 'unchanged' | 'replaced' | undefined;

/** The new values that one command brings, by their paths in the object. */
export class SentValues {
  private readonly byPath: ReadonlyMap<string, { value: Json; report: Report }>;

  constructor(values: ReadonlyMap<string, Json>) {
    this.byPath = new Map([...values].map(([path, value]) => [path, { value, report: undefined }]));
  }

  /** The values that still count. */
  get currentValues(): [path: string, value: Json][] {
    return [...this.byPath].flatMap(([path, { value, report }]) => (report === 'replaced' ? [] : [[path, value]]));
  }

  /** `replaced` if that holds for any value, `unchanged` only if it holds for all. */
  get report(): Report {
    const reports = [...this.byPath.values()].map(({ report }) => report);
    return reports.includes('replaced') ? 'replaced' : reports.includes(undefined) ? undefined : 'unchanged';
  }

  /** The value at this path, if it still counts. */
  valueAt(path: string): Json | undefined {
    const sent = this.byPath.get(path);
    return sent?.report === 'replaced' ? undefined : sent?.value;
  }

  /** A newer value counts at this path, and so above and below it. */
  replaceAt(path: string): void {
    for (const [sentPath, sent] of this.byPath) if (isRelated(sentPath, path)) sent.report = 'replaced';
  }

  /** Compares a full copy with the members of the object that it is about to replace. */
  compare(before: JsonMap, members: JsonMap): void {
    for (const [path, sent] of this.byPath) {
      if (!Object.hasOwn(members, path.split('.')[0]!)) continue;
      if (!isEqual(valueIn(members, path), valueIn(before, path))) sent.report = 'replaced';
      else sent.report ??= 'unchanged';
    }
  }

  /** Forgets full copies that were too early to show what the command has changed. */
  forgetCopies(): void {
    for (const sent of this.byPath.values()) if (sent.report === 'unchanged') sent.report = undefined;
  }

  /** Repeats a reported change inside a value that is still in flight, such as a list. */
  rebase(operation: PatchOperation): void {
    const target = patchTargetKeyPath(operation);
    if (target === undefined) return;
    const segments = parsePatchPath(String(operation.jsonpath));
    const isUpdate = (operation.operation ?? 'update') === 'update';
    for (const [path, sent] of this.byPath) {
      const isInside = target.startsWith(`${path}.`) || (!isUpdate && segments.join('.') === path);
      if (isInside && sent.report !== 'replaced') {
        const document = { value: deepCopyJson(sent.value) };
        const jsonpath = ['value', ...segments.slice(path.split('.').length)].join('.');
        if (applyPatch(document, { ...operation, jsonpath })) sent.value = document.value;
      } else if (isRelated(path, target)) sent.report = 'replaced';
    }
  }
}

/** Whether one path lies at, above or below the other. */
function isRelated(one: string, other: string): boolean {
  return one === other || one.startsWith(`${other}.`) || other.startsWith(`${one}.`);
}
