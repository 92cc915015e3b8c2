// Nothing yet.
import type { ReactNode } from 'react';
import type { HolderProps } from '../../../controls/showRecord';

export const ClassicModes: (props: HolderProps) => ReactNode = () => null;
