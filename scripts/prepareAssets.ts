import { buildCatalog } from './buildCatalog';
import { buildTexts } from './texts';

export async function prepareAssets(): Promise<void> {
  await Promise.all([buildTexts(), buildCatalog()]);
}
