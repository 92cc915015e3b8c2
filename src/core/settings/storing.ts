import type { Json } from '../json/json';
import { logLine } from '../log/logLine';

/** Runs one task after another, in the order of the calls. A failed task doesn't stop the next. */
export class Queue {
  private lastTask: Promise<unknown> = Promise.resolve();

  run<T>(task: () => Promise<T>): Promise<T> {
    const result = this.lastTask.then(task);
    this.lastTask = result.catch(() => undefined);
    return result;
  }
}

/** Runs a step. A failure is only logged. */
export async function attempt<T>(failureText: string, step: () => Promise<T>): Promise<T | undefined> {
  try {
    return await step();
  } catch (error) {
    logLine(`${failureText}${error}`);
    return undefined;
  }
}

/** Undefined for a damaged text; the parser's own error would quote it. */
export function parseStored(text: string): Json | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
