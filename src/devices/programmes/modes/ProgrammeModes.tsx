// Nothing yet.
import type { ReactNode } from 'react';
import type { HolderProps } from '../../../controls/showRecord';

export const ProgrammeModes: (props: HolderProps) => ReactNode = () => null;
