import { maskSecrets } from './mask';

/** One line to the debug console, without secrets; nothing is kept. What the user waits for comes first. */
export function logLine(value: unknown): void {
  const text = String(value);
  const write = () => console.debug(maskSecrets(text));
  if ('requestIdleCallback' in globalThis) requestIdleCallback(write, { timeout: 2000 });
  else write();
}
