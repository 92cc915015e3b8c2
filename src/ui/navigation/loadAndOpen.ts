import type { AppNavigator } from './navigator';

/** Loads code and opens something with it, unless the user has opened something meanwhile, such as by a double tap. */
export async function loadAndOpen<T>(
  navigator: AppNavigator,
  load: () => Promise<T>,
  open: (code: T) => unknown,
): Promise<void> {
  const { top } = navigator;
  const code = await load();
  if (navigator.top === top) await open(code);
}
