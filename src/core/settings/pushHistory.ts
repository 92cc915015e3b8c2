import type { Files } from '../../platform/files';
import { isJsonMap, type JsonMap } from '../json/json';
import { clockText, readDateText, twoDigits } from '../texts/dateText';
import { attempt, parseStored, Queue } from './storing';

/** A push that this device received. */
export interface PushEntry {
  /** The formatted time of receipt. */
  timeStamp: string;
  title: string;
  body: string;
  data: JsonMap;
  receivedAt?: Date;
  /** Identifies the push on the phone's screen. */
  tag?: string;
}

/** "05 March 2026, 09:07", by the phone's clock. */
export function receiptTime(date: Date, language: string): string {
  const parts = new Intl.DateTimeFormat(language, { day: 'numeric', month: 'long' }).formatToParts(date);
  const month = parts.find(({ type }) => type === 'month')!.value;
  const clock = clockText({ hour: date.getHours(), minute: date.getMinutes() });
  return `${twoDigits(date.getDate())} ${month} ${date.getFullYear()}, ${clock}`;
}

const fileName = 'fcmPushList.jsonl';
const oldFileName = 'pushList.txt';
const maxEntries = 399;
const keptEntries = 200;

/** The pushes of this device, newest first. No method ever rejects. */
export class PushHistory {
  private readonly queue = new Queue();

  constructor(private readonly files: Files) {}

  add({ timeStamp, title, body, data, receivedAt, tag }: PushEntry): Promise<void> {
    const filledData = Object.keys(data).length > 0 ? data : undefined;
    const line = JSON.stringify({ timeStamp, title, body, data: filledData, received_at: receivedAt, tag });
    return this.queue.run(() =>
      attempt('FCM_TRY history write error ', async () => {
        await this.files.append(fileName, `${line}\n`);
        const lines = await this.readLines(fileName);
        if (lines.length > maxEntries)
          await this.files.replace(
            fileName,
            lines
              .slice(-keptEntries)
              .map((kept) => `${kept}\n`)
              .join(''),
          );
      }),
    );
  }

  read(): Promise<PushEntry[]> {
    return this.readEntries(fileName);
  }

  /** Reads the list that an older version wrote. */
  readOld(): Promise<PushEntry[]> {
    return this.readEntries(oldFileName);
  }

  /** Part of a sign-out. */
  clearOld(): Promise<void> {
    return this.queue.run(() => attempt('Old push list not removed: ', () => this.files.remove(oldFileName)));
  }

  clear(): Promise<void> {
    return this.queue.run(() => attempt('FCM_TRY history clear error ', () => this.files.remove(fileName)));
  }

  private async readEntries(name: string): Promise<PushEntry[]> {
    const lines = await attempt('FCM_TRY history read error ', () => this.readLines(name));
    return (lines ?? [])
      .map(readEntry)
      .filter((entry) => entry !== undefined)
      .reverse();
  }

  private async readLines(name: string): Promise<string[]> {
    const text = (await (await this.files.read(name))?.text()) ?? '';
    return text.split(/[\r\n]+/).filter((line) => line.trim() !== '');
  }
}

function readEntry(line: string): PushEntry | undefined {
  const stored = parseStored(line);
  if (!isJsonMap(stored)) return undefined;
  const { timeStamp, title = '', body = '', data = {}, received_at: receivedAt, tag } = stored;
  if (typeof timeStamp !== 'string' || typeof title !== 'string' || typeof body !== 'string' || !isJsonMap(data))
    return undefined;
  return {
    timeStamp,
    title,
    body,
    data,
    receivedAt: typeof receivedAt === 'string' ? readDateText(receivedAt) : undefined,
    tag: typeof tag === 'string' ? tag : undefined,
  };
}
