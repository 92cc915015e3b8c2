import type { Services } from '../../../ui/services';

/** Looks for a newer catalog. It takes effect at the next start only, so there is no hurry. */
export default function lookForCatalog({ app }: Services): void {
  void app.catalogs.checkForUpdate();
}
