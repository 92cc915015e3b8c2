/** One line to the debug console; nothing is kept. */
export function logLine(value: unknown): void {
  console.debug(value);
}
