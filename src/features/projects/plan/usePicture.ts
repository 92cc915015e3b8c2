import { useEffect, useEffectEvent, useState } from 'react';
import { defaultSize, type Size } from './planView';

export interface Picture {
  address: string;
  size: Size;
}

/** Loads a picture, and returns it with its size in pixels. The last picture stays until the new one is ready. */
export function usePicture(source: Blob | string | undefined, onFailed: () => void): Picture | undefined {
  const [picture, setPicture] = useState<Picture>();
  const fail = useEffectEvent(onFailed);
  useEffect(() => {
    if (!source) return undefined;
    const address = typeof source === 'string' ? source : URL.createObjectURL(source);
    const image = new Image();
    let isOver = false;
    image.src = address;
    image.decode().then(
      () => {
        const { naturalWidth, naturalHeight } = image;
        // An SVG can have no size of its own.
        const size = naturalWidth && naturalHeight ? { width: naturalWidth, height: naturalHeight } : defaultSize;
        if (!isOver) setPicture({ address, size });
      },
      () => isOver || fail(),
    );
    return () => {
      isOver = true;
      if (typeof source !== 'string') URL.revokeObjectURL(address);
    };
  }, [source]);
  return source ? picture : undefined;
}
