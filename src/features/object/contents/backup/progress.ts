import { isJsonMap, type Json } from '../../../../core/json/json';
import type { ProcessEntry } from '../../../../core/objects/processTable';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { locale } from '../../../../ui/dates/timeText';
import type { Stage } from '../../commandProgress/commandProgress';

export type Work = 'create' | 'restore';

/** The processes by which a controller tells of its work: it first packs its settings, then sends them. */
export const processTypes: Readonly<Record<Work, readonly number[]>> = { create: [7, 8, 9], restore: [15] };
const packed = 7;
/** In bytes: less would be "0 MB". */
const leastShown = 50_000;

/** How far a controller is with a backup, by the process that it tells of. */
export function stageOf(work: Work, process: ProcessEntry | undefined): Stage {
  const isCreating = work === 'create';
  const title = catalogText(isCreating ? 'app.backupProgressCreate' : 'app.backupProgressRestore');
  if (!process) return { title, text: catalogText(isCreating ? 'app.backupStageCommand' : 'app.restoreStageCommand') };
  if (process.type === packed) return { title, text: catalogText('app.backupStageCreated') };
  const { percent, ready, size } = transferOf(process.data);
  const key = isCreating ? 'app.backupStageUpload' : 'app.restoreStageProgress';
  const text =
    ready !== undefined && size !== undefined && size >= leastShown
      ? catalogText(`${key}Bytes`, { ready: sizeText(ready), size: sizeText(size) })
      : catalogText(key);
  return { title, text, percent };
}

/** What is sent and how much of it has arrived. */
function transferOf(data: Json | undefined): { percent?: number; ready?: number; size?: number } {
  const read = (key: string) => {
    const value = isJsonMap(data) ? data[key] : undefined;
    return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
  };
  const [size, ready] = [read('size'), read('ready')];
  const percent = read('percent') ?? (size && ready !== undefined ? (ready / size) * 100 : undefined);
  if (percent === undefined) return {};
  return { percent: Math.round(Math.min(Math.max(percent, 0), 100)), ready, size };
}

/** In megabytes. */
const sizeText = (bytes: number) => new Intl.NumberFormat(locale(), { maximumFractionDigits: 1 }).format(bytes / 1e6);
