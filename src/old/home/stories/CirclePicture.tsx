import { useState } from 'react';
import { useWhenConnected } from '../../../ui/useWhenConnected';

/** A story's round picture. If loading fails, it is hidden, and loaded again once a lost connection is back. */
export function CirclePicture({ source }: { source: string }) {
  const [failedSource, setFailedSource] = useState<string>();
  useWhenConnected(() => setFailedSource(undefined));
  return source && source !== failedSource ? (
    <img src={source} alt="" onError={() => setFailedSource(source)} />
  ) : undefined;
}
