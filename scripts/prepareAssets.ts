import { buildCatalog } from './buildCatalog';
import { buildTexts } from './texts';

/** @param isStrict whether a missing text is an error; during development it only causes a warning */
export async function prepareAssets(isStrict = false): Promise<void> {
  const [problems] = await Promise.all([buildTexts(), buildCatalog()]);
  if (!problems.length) return;
  const message = `Texts are missing or wrong:\n${problems.join('\n')}`;
  if (isStrict) throw new Error(message);
  console.warn(message);
}
