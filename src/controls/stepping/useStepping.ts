import { useState } from 'react';
import type { Bound } from '../../core/bound';
import { useApp, useHub } from '../../ui/appContext';
import { useBeforeLeaving } from '../../ui/useBeforeLeaving';
import { commandUnavailable } from '../commands';
import { Stepping, type SteppingRule } from './stepping';

/** A stepping for a view. It sends a pending value when the view closes or the app goes to the background. */
export function useStepping(bound: Bound<number>, rule: SteppingRule): Stepping {
  const { access, notices } = useApp();
  const { userSettings } = useHub();
  const [stepping] = useState(() => {
    const refuse = () => notices.show({ title: commandUnavailable(), tone: 'error' });
    const epoch = () => access.epoch;
    return new Stepping(bound, rule, { accountStep: () => userSettings.setpointStep, epoch, refuse });
  });
  Object.assign(stepping, { bound, rule });
  useBeforeLeaving(() => stepping.flush());
  return stepping;
}
