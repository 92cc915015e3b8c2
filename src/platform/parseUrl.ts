/** Undefined if the text is no URL. Web views of 2023 lack `URL.parse`, so the error has to be caught. */
export function parseUrl(text: string, base?: string): URL | undefined {
  try {
    return new URL(text, base);
  } catch {
    return undefined;
  }
}
