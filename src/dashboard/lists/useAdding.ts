import { useState } from 'react';
import { tellFailure } from '../../controls/tellFailure';
import { type Services, useServices } from '../../ui/services';

/** Each brings something new into the account, in steps. */
const additions = {
  device: async (services: Services) => (await import('../../features/addObject/addToAccount')).addToAccount(services),
  system: async (services: Services) =>
    (await import('../../features/addObject/addToAccount')).addToAccount(services, 'system'),
  programme: async (services: Services) =>
    (await import('../../features/addObject/addProgramme')).addProgramme(services),
};

/** For the button that begins it. */
export function useAdding(kind: keyof typeof additions) {
  const services = useServices();
  const [isBusy, setBusy] = useState(false);
  const onPress = () => {
    setBusy(true);
    additions[kind](services)
      .catch((failure: unknown) => tellFailure(services.app.notices, failure))
      .finally(() => setBusy(false));
  };
  return { isBusy, onPress };
}
