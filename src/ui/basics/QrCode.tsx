import encodeQR from 'qr';
import { useMemo } from 'react';

/** A text as a QR code that fills its container, with the light margin that scanners need. */
export function QrCode({ text, label, id }: { text: string; label: string; id: string }) {
  const modules = useMemo(() => encodeQR(text, 'raw', { ecc: 'low', border: 2 }), [text]);
  const squares = modules.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
  return (
    <svg
      viewBox={`0 0 ${modules.length} ${modules.length}`}
      shapeRendering="crispEdges"
      role="img"
      aria-label={label}
      data-testid={id}
    >
      <path d={squares.join('')} />
    </svg>
  );
}
