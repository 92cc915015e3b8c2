import { attempt } from '../settings/storing';
import type { ErrorLog } from './errorLog';

/** The text of the error log's file; never rejects. */
export async function errorFileText(errors: ErrorLog): Promise<string> {
  const failure = "Couldn't read file";
  const text = await attempt(`${failure}: `, async () => (await errors.file())!.text());
  return text ?? failure;
}
