import { useState } from 'react';
import { showFailure } from '../../controls/showFailure';
import { useIsShown, usePage } from '../../ui/navigation/page';
import { type Services, useServices } from '../../ui/services';
import { watchForNew } from './watchForNew';

/** The flows that add something to the account. */
const additions = {
  device: async (services: Services) => (await import('../addObject/addToAccount')).addToAccount(services),
  system: async (services: Services) => (await import('../addObject/addToAccount')).addToAccount(services, 'system'),
  programme: async (services: Services, isShown: () => boolean) =>
    (await import('../addObject/addProgramme')).addProgramme(services, isShown),
};

/** The props of a button that starts such a flow. */
export function useAdding(kind: keyof typeof additions) {
  const services = useServices();
  const [isBusy, setBusy] = useState(false);
  const { isTop } = usePage();
  const isShown = useIsShown();
  const onPress = async () => {
    setBusy(true);
    const openNew = watchForNew(services, kind === 'programme' ? 'programs' : 'devices');
    try {
      if (await additions[kind](services, isShown)) void openNew();
    } catch (failure) {
      showFailure(services.app.notices, failure);
    } finally {
      setBusy(false);
    }
  };
  // While a page of the flow covers the button, the app waits for the user.
  return { isBusy: isBusy && isTop, onPress: () => void onPress() };
}
