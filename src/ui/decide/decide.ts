import type { AppNavigator } from '../navigation/navigator';
import { Decision, type Script } from './decision';
import { DecisionPage } from './DecisionPage';

/**
 * Asks the questions of a script in one sheet; undefined if the user closes it. "Back" runs the script again from its
 * start, so it must not send commands between two steps, but within a step before its answer, or after the last one.
 */
export async function decide<R>(
  navigator: AppNavigator,
  script: Script<R>,
  options?: { stays?: boolean },
): Promise<R | undefined> {
  let closeSheet: (() => void) | undefined;
  let isTouched = false;
  const decision = new Decision(script, () => {
    const sheet = {
      decision,
      onShow: (close: () => void) => (closeSheet = close),
      onTouch: () => (isTouched = true),
    };
    // Once something was typed or chosen, a stray tap outside would discard it.
    const dismissible = () => decision.currentStep?.questionIndex === 0 && !isTouched;
    void navigator.sheet(DecisionPage, sheet, { ...options, dismissible, hasCards: true }).then(() => decision.leave());
  });
  try {
    return await decision.run();
  } finally {
    closeSheet?.();
  }
}
