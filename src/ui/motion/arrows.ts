/** The direction of each arrow key. */
export const arrows: Readonly<Record<string, readonly [across: number, down: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** For `aria-keyshortcuts`. */
export const arrowKeys = Object.keys(arrows).join(' ');
