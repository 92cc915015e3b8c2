import type { ItemHandler } from '../../controls/settingsForm/form';
import type { Services } from '../../ui/services';
import type { HiddenMenu } from './hiddenMenu';
import { localSettings } from './localSettings';

type MakeHandler = (services: Services, hidden: HiddenMenu) => ItemHandler;

// Each file in the folder handles the menu item of the same name in the catalog.
const handlerFiles = import.meta.glob<MakeHandler>(['./items/*.{ts,tsx}', '!**/*.test.*'], {
  eager: true,
  import: 'default',
});
const makers = Object.entries(handlerFiles).map(([path, make]) => [path.replace(/^.*\/|\.tsx?$/g, ''), make] as const);

/** The handlers of the catalog's menu items, by name. */
export const itemHandlers = (services: Services, hidden: HiddenMenu): Record<string, ItemHandler> => ({
  ...localSettings(services.app.settings, services.app.platform),
  ...Object.fromEntries(makers.map(([name, make]) => [name, make(services, hidden)])),
});
