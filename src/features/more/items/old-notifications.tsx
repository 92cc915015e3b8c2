import type { ItemHandler } from '../../../controls/settingsForm/form';
import { attempt } from '../../../core/settings/storing';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { lazy } from '../../../ui/navigation/lazy';
import type { Services } from '../../../ui/services';

const NotificationsPage = lazy(() => import('../../../old/notifications/NotificationsPage'));

export default ({ app: { pushes }, navigator }: Services): ItemHandler => ({
  // Guests and plain browsers have nothing to allow.
  trailing: () =>
    pushes.id &&
    !pushes.isAllowed && (
      <Button
        kind="pill"
        label={translate('more.allowPushes')}
        onPress={() => void attempt('Push permission not asked for: ', () => pushes.ask())}
        id="more.allowPushes"
      />
    ),
  onPress: () => void navigator.push(NotificationsPage, {}),
});
