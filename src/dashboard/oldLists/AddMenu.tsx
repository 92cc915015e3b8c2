// Nothing yet.
import type { ReactNode } from 'react';

export const AddMenu: () => ReactNode = () => null;
