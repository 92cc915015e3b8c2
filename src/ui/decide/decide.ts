import type { AppNavigator } from '../navigation/navigator';
import { Decision, type Script } from './decision';
import { DecisionPage } from './DecisionPage';

/**
 * Asks in steps on one sheet; undefined when the user leaves it. After "Back" the script runs again from its top, so it
 * sends nothing between two steps: a command belongs inside a step, before it answers, or after the last one.
 */
export async function decide<R>(
  navigator: AppNavigator,
  script: Script<R>,
  options?: { stays?: boolean },
): Promise<R | undefined> {
  let closeSheet: (() => void) | undefined;
  let isShown = false;
  let isTouched = false;
  const decision = new Decision(script, () => {
    if (isShown) return;
    isShown = true;
    const sheet = {
      decision,
      onShow: (close: () => void) => (closeSheet = close),
      onTouch: () => (isTouched = true),
    };
    // Later a stray tap would throw away what was typed or chosen.
    const dismissible = () => decision.current?.place === 0 && !isTouched;
    void navigator.sheet(DecisionPage, sheet, { ...options, dismissible }).then(() => decision.leave());
  });
  try {
    return await decision.run();
  } finally {
    closeSheet?.();
  }
}
