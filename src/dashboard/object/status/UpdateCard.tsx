// Nothing yet.
import type { CloudObject } from '../../../core/objects/cloudObject';
import type { ReactNode } from 'react';

export const UpdateCard: (props: { object: CloudObject; isEmbedded?: boolean }) => ReactNode = () => null;
