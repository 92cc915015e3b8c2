export type ScreenWay = 'portrait' | 'landscape';

const moment = 100;

/**
 * Pages that need a wide screen ask for it and give it back. It turns upright when none is left: not in the moment in
 * which one such page takes the place of another.
 */
export function turning(lock: (way: ScreenWay) => void): (way: ScreenWay) => void {
  let wide = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (way) => {
    wide = Math.max(0, wide + (way === 'landscape' ? 1 : -1));
    clearTimeout(timer);
    timer = setTimeout(() => lock(wide ? 'landscape' : 'portrait'), moment);
  };
}
