// Nothing yet.
import type { ObjectHolder } from '../../core/objects/objectHolder';
import type { ReactNode } from 'react';

export const BoilerReadings: (props: { adapter: ObjectHolder }) => ReactNode = () => null;
