// Nothing yet.
import type { ReactNode } from 'react';

export const HealthButton: () => ReactNode = () => null;
