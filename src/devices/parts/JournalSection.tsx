// Nothing yet.
import type { ObjectHolder } from '../../core/objects/objectHolder';
import type { ReactNode } from 'react';

export const JournalSection: (props: { holder: ObjectHolder }) => ReactNode = () => null;
