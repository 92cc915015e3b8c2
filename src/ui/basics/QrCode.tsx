import encodeQR from 'qr';
import { useMemo } from 'react';

/** A text as a QR code that fills its container, with the light margin that scanners need. */
export function QrCode({ text, label, id }: { text: string; label: string; id: string }) {
  const modules = useMemo(() => encodeQR(text, 'raw', { ecc: 'low', border: 1 }), [text]);
  const squares = modules.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
  const codeSize = modules.length - 2;
  // 10 pixels where the code is 204 pixels wide.
  const margin = codeSize * (10 / 204);
  const start = 1 - margin;
  const size = codeSize + 2 * margin;
  return (
    <svg
      viewBox={`${start} ${start} ${size} ${size}`}
      shapeRendering="crispEdges"
      role="img"
      aria-label={label}
      data-testid={id}
    >
      <path d={squares.join('')} />
    </svg>
  );
}
