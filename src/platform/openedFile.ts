import { downloadFile, temporaryUrl } from './chosenFiles';

/** Other types, such as HTML, could run code with the app's rights. */
const harmlessTypes = /^(application\/pdf|text\/plain|image\/(png|jpeg))$/;

/** Shows a file in a new window, or downloads it if its type isn't safe to show. */
export async function openFileInBrowser(file: File): Promise<boolean> {
  if (!harmlessTypes.test(file.type)) return (await downloadFile(file)) !== undefined;
  return window.open(temporaryUrl(file), '_blank') !== null;
}
