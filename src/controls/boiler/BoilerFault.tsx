// Nothing yet.
import type { ObjectHolder } from '../../core/objects/objectHolder';
import type { ReactNode } from 'react';

export const BoilerFault: (props: { adapter: ObjectHolder }) => ReactNode = () => null;
