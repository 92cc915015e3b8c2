import type { Services } from '../../../ui/services';

/** A newer catalog waits for the next start, and so can the question for it. */
export default function lookForCatalog({ app }: Services): void {
  void app.catalogs.followChannel();
}
