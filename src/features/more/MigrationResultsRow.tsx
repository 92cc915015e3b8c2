// Nothing yet.
import type { ReactNode } from 'react';

export const MigrationResultsRow: () => ReactNode = () => null;
