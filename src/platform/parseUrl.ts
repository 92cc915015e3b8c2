/** Undefined for what is no address. Phones of 2023 can't ask `URL` without catching its refusal. */
export function parseUrl(text: string, base?: string): URL | undefined {
  try {
    return new URL(text, base);
  } catch {
    return undefined;
  }
}
