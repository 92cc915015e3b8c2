// Nothing yet.
import type { ReactNode } from 'react';
import type { AccessTarget } from '../../core/model/trustedUser';

/**
 * Accepts a target in its type, but ignores it and renders nothing.
 */
const AccessRightsPage: (props: { target: AccessTarget }) => ReactNode = () => null;
export default AccessRightsPage;
