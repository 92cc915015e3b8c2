import { isJsonMap, type Json } from '../../../../core/json/json';
import type { ProcessEntry } from '../../../../core/objects/processTable';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { locale } from '../../../../ui/dates/timeText';
import type { Stage } from '../../commandProgress/commandProgress';

export type BackupTask = 'create' | 'restore';

/** The process types of a controller, which packs its settings before it sends them. */
export const processTypes: Readonly<Record<BackupTask, readonly number[]>> = { create: [7, 8, 9], restore: [15] };
const packed = 7;
/** In bytes. Less would read "0 MB". */
const minShownSize = 50_000;

/** The stage of a backup or restore, from the controller's process. */
export function stageOf(task: BackupTask, process: ProcessEntry | undefined): Stage {
  const isCreating = task === 'create';
  const title = catalogText(isCreating ? 'app.backupProgressCreate' : 'app.backupProgressRestore');
  if (!process) return { title, text: catalogText(isCreating ? 'app.backupStageCommand' : 'app.restoreStageCommand') };
  if (process.type === packed) return { title, text: catalogText('app.backupStageCreated') };
  const { percent, ready, size } = transferOf(process.data);
  const key = isCreating ? 'app.backupStageUpload' : 'app.restoreStageProgress';
  const text =
    ready !== undefined && size !== undefined && size >= minShownSize
      ? catalogText(`${key}Bytes`, { ready: sizeText(ready), size: sizeText(size) })
      : catalogText(key);
  return { title, text, percent };
}

/** How much of a transfer has arrived. */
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
