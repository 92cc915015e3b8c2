// Nothing yet.
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ReactNode } from 'react';

export const VersionsSection: (props: { object: CloudObject; isInfo?: boolean }) => ReactNode = () => null;
