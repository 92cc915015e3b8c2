import type { Services } from '../../../ui/services';

export default function beginPushes({ app }: Services): () => void {
  return app.pushes.begin();
}
