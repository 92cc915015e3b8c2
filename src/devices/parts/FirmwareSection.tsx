// Nothing yet.
import type { ObjectHolder } from '../../core/objects/objectHolder';
import type { ReactNode } from 'react';

export const FirmwareSection: (props: { holder: ObjectHolder; isSingle?: boolean }) => ReactNode = () => null;
