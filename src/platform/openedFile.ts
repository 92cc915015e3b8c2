import { downloadFile } from './chosenFiles';

/** Anything else could run as a part of the app. */
const harmless = /^(application\/pdf|text\/plain|image\/(png|jpeg))$/;

/** Shows a file in a window of its own. One that can't be shown there goes to the downloads. */
export async function openFileInBrowser(file: File): Promise<boolean> {
  if (!harmless.test(file.type)) return (await downloadFile(file)) !== undefined;
  const url = URL.createObjectURL(file);
  const opened = window.open(url, '_blank');
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
  return opened !== null;
}
