import { maskSecrets } from './mask';

/** Writes one line to the debug console, without secrets, once the browser is idle. Nothing is stored. */
export function logLine(value: unknown): void {
  const text = String(value);
  const write = () => console.debug(maskSecrets(text));
  if ('requestIdleCallback' in globalThis) requestIdleCallback(write, { timeout: 2000 });
  else write();
}
