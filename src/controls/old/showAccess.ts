import type { AccessTarget } from '../../core/model/old/trustedUser';
import { translate } from '../../core/texts/translate';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

const AccessRightsPage = lazy(() => import('../../old/trustedUsers/AccessRightsPage'));

/** Opens the access rights of an object or project of the old cabinet; resolves when the page is left. */
export async function showAccess(navigator: AppNavigator, target: AccessTarget): Promise<void> {
  await navigator.push(AccessRightsPage, { target }, { title: translate('Access') });
}
