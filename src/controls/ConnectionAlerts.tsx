// Nothing yet.
import type { ObjectHolder } from '../core/objects/objectHolder';
import type { ReactNode } from 'react';

export const ConnectionAlerts: (props: {
  systems: readonly ObjectHolder[];
  medium: 'mail' | 'push';
}) => ReactNode = () => null;
