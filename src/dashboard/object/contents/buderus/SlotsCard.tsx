// Nothing yet.
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { ReactNode } from 'react';

export const SlotsCard: (props: { object: CloudObject }) => ReactNode = () => null;
