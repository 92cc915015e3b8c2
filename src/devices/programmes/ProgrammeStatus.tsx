// Nothing yet.
import type { ReactNode } from 'react';
import type { HolderProps } from '../../controls/showRecord';

export const ProgrammeStatus: (props: HolderProps) => ReactNode = () => null;
