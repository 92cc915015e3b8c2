// Nothing yet.
import type { ListKind } from '../../core/lists/objectLists';
import type { ReactNode } from 'react';

export const AddButton: (props: { kind: ListKind }) => ReactNode = () => null;
