// Nothing yet.
import type { ReactNode } from 'react';
import type { HolderProps } from '../showRecord';

export const ProgrammeTile: (props: HolderProps) => ReactNode = () => null;
