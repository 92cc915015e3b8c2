import type { ItemHandler } from '../../controls/settingsForm/form';
import { appVersion } from '../../core/appVersion';
import { catalogLabel } from '../../core/catalog/catalogVersions';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { lazy } from '../../ui/navigation/lazy';
import type { Services } from '../../ui/services';
import type { HiddenMenu } from './hiddenMenu';
import { localSettings } from './localSettings';

const QrApprovalPage = lazy(() => import('../qrSignIn/QrApprovalPage'));
const SessionsPage = lazy(() => import('../accountSecurity/SessionsPage'));
const AccountRemovalPage = lazy(() => import('../accountSecurity/AccountRemovalPage'));
const SecurityPage = lazy(() => import('../lock/SecurityPage'));
const SchemaVersionPage = lazy(() => import('../schema/SchemaVersionPage'));
const TileGalleryPage = lazy(() => import('../gallery/TileGalleryPage'));
const GalleryPage = lazy(() => import('../gallery/GalleryPage'));

type MakeHandler = (services: Services) => ItemHandler;

// Each file in the folder is an item of the menu, by its name in the catalog.
const files = import.meta.glob<MakeHandler>(['./items/*.{ts,tsx}', '!**/*.test.*'], { eager: true, import: 'default' });
const makers = Object.entries(files).map(([path, make]) => [path.replace(/^.*\/|\.tsx?$/g, ''), make] as const);

/** What the items of the folder do, the old cabinet's among them. */
const foundItems = (services: Services): Record<string, ItemHandler> =>
  Object.fromEntries(makers.map(([name, make]) => [name, make(services)]));

/** What the items of the catalog's menu do, by their names. */
export function itemHandlers(services: Services, hidden: HiddenMenu): Record<string, ItemHandler> {
  const { app, hub, navigator } = services;
  const { catalogs, platform, settings } = app;
  const opens = (open: () => Promise<unknown>): ItemHandler => ({ onPress: () => void open() });
  const own: Record<string, ItemHandler> = {
    ...localSettings(settings, platform),
    'change-email': {
      value: () => hub.userSettings.email,
      onPress: async () => {
        const { changeEmail } = await import('../accountSecurity/changeEmail');
        void changeEmail(navigator, app, hub);
      },
    },
    'change-password': {
      onPress: async () => {
        const { changePassword } = await import('../accountSecurity/changePassword');
        void changePassword(navigator, app);
      },
    },
    'scan-qr': opens(() => navigator.push(QrApprovalPage, {})),
    sessions: opens(() => navigator.push(SessionsPage, {})),
    'exit-account': {
      onPress: async () => {
        const { askToExit } = await import('../accountSecurity/askToExit');
        void askToExit(navigator, app);
      },
    },
    'remove-account': opens(() => navigator.push(AccountRemovalPage, {})),
    security: opens(() => navigator.push(SecurityPage, {})),
    'app-version': { value: () => appVersion, onPress: () => hidden.tap() },
    'schema-version': {
      value: () => catalogLabel(catalogs.current),
      trailing: () =>
        catalogs.hasPendingChange && (
          <Button
            kind="pill"
            label={translate('Update')}
            onPress={() => void navigator.push(SchemaVersionPage, { checksAtOnce: true })}
            id="settings.schema-version.update"
          />
        ),
      onPress: () => void navigator.push(SchemaVersionPage, {}),
    },
    'widget-catalog': opens(() => navigator.push(TileGalleryPage, {})),
    'control-catalog': opens(() => navigator.push(GalleryPage, {})),
    'display-size': { value: () => `${Math.round(platform.screen.width)}x${Math.round(platform.screen.height)}` },
  };
  // A file can also add to what stands here.
  for (const [name, found] of Object.entries(foundItems(services))) own[name] = { ...own[name], ...found };
  return own;
}
