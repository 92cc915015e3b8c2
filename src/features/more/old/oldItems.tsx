import type { ItemHandler } from '../../../controls/settingsForm/form';
import { attempt } from '../../../core/settings/storing';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const NotificationsPage = lazy(() => import('../../../old/notifications/NotificationsPage'));
const TrustedUsersPage = lazy(() => import('../../../old/trustedUsers/TrustedUsersPage'));
const GenerationPage = lazy(() => import('../../wifiSetup/old/GenerationPage'));
const PushHistoryPage = lazy(() => import('../../pushes/PushHistoryPage'));

/** The handlers of those items of "More" that only the old cabinet has. */
export const oldItems = ({ app, navigator }: Services): Record<string, ItemHandler> => {
  const { platform, pushes, update } = app;
  return {
    'old-notifications': {
      // Demo accounts and browsers have no id, and nothing to allow.
      trailing: () =>
        pushes.id &&
        !pushes.isAllowed && (
          <Button
            kind="pill"
            label={translate('more.allowPushes')}
            onPress={() => void attempt('Push permission not asked for: ', () => pushes.askPermission())}
            id="more.allowPushes"
          />
        ),
      onPress: () => void navigator.push(NotificationsPage, {}),
    },
    'old-trusted-users': { onPress: () => void navigator.push(TrustedUsersPage, {}) },
    // Without a handler, the item is hidden.
    'old-update': update.isAvailable ? { value: () => update.latestVersion, onPress: () => void update.open() } : {},
    'old-wifi': { onPress: platform.wifi ? () => void navigator.push(GenerationPage, {}) : undefined },
    'old-pushes': { onPress: () => void navigator.push(PushHistoryPage, { isOld: true }) },
  };
};
