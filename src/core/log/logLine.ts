import { maskSecrets } from './mask';

/** One line to the debug console, without secrets; nothing is kept. */
export function logLine(value: unknown): void {
  console.debug(maskSecrets(String(value)));
}
