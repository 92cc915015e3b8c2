import type { Services } from '../../../ui/services';

/** Makes the browser ask before a reload or a closed tab drops changes that the cloud doesn't have yet. */
export default function warnOfUnsentChanges({ hub }: Services): () => void {
  const warn = (event: Event) => (hub.objects.hasUnsent || hub.userSettings.hasUnsent) && event.preventDefault();
  addEventListener('beforeunload', warn);
  return () => removeEventListener('beforeunload', warn);
}
