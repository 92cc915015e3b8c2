let lastPickAt = -Infinity;

/**
 * Lets the user choose a file; undefined if they cancel. `accept` is that of `<input type="file">`. A double tap opens
 * one dialog: the browser would show the second after the first.
 */
export async function pickFile(accept: string): Promise<File | undefined> {
  const now = performance.now();
  if (now - lastPickAt < 500) return undefined;
  lastPickAt = now;
  const input = Object.assign(document.createElement('input'), { type: 'file', accept });
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0]));
    input.addEventListener('cancel', () => resolve(undefined));
    input.click();
  });
}

/** Saves a file to the browser's downloads, and returns its name. */
export async function downloadFile(file: File): Promise<string | undefined> {
  const link = Object.assign(document.createElement('a'), { href: temporaryUrl(file), download: file.name });
  link.click();
  return file.name;
}

/** Makes a URL that is valid for a minute, since the browser reads it only some time after it was opened. */
export function temporaryUrl(file: File): string {
  const url = URL.createObjectURL(file);
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
  return url;
}
