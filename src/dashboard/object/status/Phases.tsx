// Nothing yet.
import type { CloudObject } from '../../../core/objects/cloudObject';
import type { ReactNode } from 'react';

export const Phases: (props: { object: CloudObject }) => ReactNode = () => null;
