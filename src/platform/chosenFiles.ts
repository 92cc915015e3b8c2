/** Lets the user choose a file; undefined if they cancel. `accept` is that of `<input type="file">`. */
export function pickFile(accept: string): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept });
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0]));
    input.addEventListener('cancel', () => resolve(undefined));
    input.click();
  });
}

/** Saves a file to the browser's downloads, and returns its name. */
export async function downloadFile(file: File): Promise<string | undefined> {
  const url = URL.createObjectURL(file);
  const link = Object.assign(document.createElement('a'), { href: url, download: file.name });
  link.click();
  // The browser reads the URL a moment later.
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
  return file.name;
}
