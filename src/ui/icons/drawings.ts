// The app's own shapes, 24 × 24. Signals have levels from 0 to 4.

/** The app's logo. */
export const logo =
  'M10.45 2.25a2.4 2.4 0 0 1 3.09 0L22.4 9.67a2.67 2.67 0 0 1 0.59 3.41L18.93 21.13a2.4 2.4 0 0 1 -2.13 1.33H7.2a2.4 2.4 0 0 1 -2.13 -1.33L1.01 13.08A2.67 2.67 0 0 1 1.6 9.67Z' +
  'M12 7.27a5.87 5.87 0 1 0 3.68 10.43l1.33 1.33l1.49 -1.49l-1.33 -1.33A5.87 5.87 0 0 0 12 7.27Z' +
  'M12 9.4a3.73 3.73 0 0 1 3.57 4.8l-1.49 -1.49l-1.49 1.49l1.55 1.55A3.73 3.73 0 1 1 12 9.4Z';

/** Four signal bars; those above the level are only stubs. */
export function bars(level: number): string {
  return [0, 1, 2, 3].map((at) => `M${3 + 5 * at},20V${at < level ? 15 - 4 * at : 18}h3V20Z`).join('');
}

/** The signal bars with a small "R". */
export function roamingBars(level: number): string {
  return `M3,3h3.2a2.1,2.1 0 0 1 .7,4.1L8.6,10H7L5.4,7.4H4.5V10H3ZM4.5,4.3v1.8h1.6a.9,.9 0 0 0 0,-1.8Z${bars(level)}`;
}

/** A dot with up to three radio waves. */
export function waves(level: number): string {
  const arcs = [5.5, 10, 14.5].slice(0, Math.max(level - 1, 0)).map((inner) => {
    const outer = inner + 2;
    return `M5,${19 - outer}A${outer},${outer} 0 0 1 ${5 + outer},19H${5 + inner}A${inner},${inner} 0 0 0 5,${19 - inner}Z`;
  });
  return `M5,16.5a2.5,2.5 0 0 1 0,5a2.5,2.5 0 0 1 0,-5Z${arcs.join('')}`;
}
