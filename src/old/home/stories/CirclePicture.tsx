import { useState } from 'react';
import { useWhenConnected } from '../../../ui/useWhenConnected';

/** A story's round picture. If loading fails, it is hidden, and loaded again once a lost connection is back. */
export function CirclePicture({ source }: { source: string }) {
  const [hasFailed, setFailed] = useState(false);
  useWhenConnected(() => setFailed(false));
  return source && !hasFailed ? <img src={source} alt="" onError={() => setFailed(true)} /> : undefined;
}
