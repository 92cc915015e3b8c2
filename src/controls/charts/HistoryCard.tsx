// Nothing yet.
import type { ObjectHolder } from '../../core/objects/objectHolder';
import type { ReactNode } from 'react';

export const HistoryCard: (props: { holder: ObjectHolder; meter?: 'energy' | 'power' }) => ReactNode = () => null;
