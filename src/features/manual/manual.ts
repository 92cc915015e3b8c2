import { logLine } from '../../core/log/logLine';
import { buildSettings } from '../../platform/buildSettings';
import type { Platform } from '../../platform/platform';

const fileName = 'polnoe_rukovodstvo_qelvocontrol_4_0.pdf';
const url = `${buildSettings.files}/download/${fileName}`;
const dayLength = 24 * 60 * 60 * 1000;
const timeouts = { check: 10_000, download: 120_000 };

/** Returns the stored manual. Downloads it if there is none, or a clearly newer one is out. */
export async function fetchManual({ http, files }: Pick<Platform, 'http' | 'files'>): Promise<File> {
  const storedFile = await readStored(files).catch((failure: unknown) => void logLine(`Manual not read: ${failure}`));
  try {
    if (storedFile && !(await isNewerThan(storedFile.lastModified + dayLength, http))) return asPdf(storedFile);
    const { status, body } = await http({ url, method: 'GET', signal: AbortSignal.timeout(timeouts.download) });
    const content = await new Response(body).blob();
    // A proxy or a public Wi-Fi may respond with a page of its own.
    if (status !== 200 || !(await content.slice(0, 1024).text()).includes('%PDF-'))
      throw new Error(`No manual: status ${status}`);
    await files.replace(fileName, content).catch((failure: unknown) => logLine(`Manual not kept: ${failure}`));
    return asPdf(content);
  } catch (failure) {
    if (!storedFile) throw failure;
    logLine(`Newest manual not known: ${failure}`);
    return asPdf(storedFile);
  }
}

/** Undefined also for a file without its end, if the app was closed or the phone was full while it was being stored. */
async function readStored(files: Platform['files']): Promise<File | undefined> {
  const file = await files.read(fileName);
  return (await file?.slice(-1024).text())?.includes('%%EOF') ? file : undefined;
}

const asPdf = (content: Blob) => new File([content], fileName, { type: 'application/pdf' });

async function isNewerThan(time: number, http: Platform['http']): Promise<boolean> {
  const { headers } = await http({ url, method: 'HEAD', signal: AbortSignal.timeout(timeouts.check) });
  const published = Date.parse(headers.get('last-modified') ?? '');
  if (Number.isNaN(published)) throw new Error('No date of the manual');
  return published > time;
}
