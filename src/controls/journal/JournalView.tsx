// Nothing yet.
import type { ReactNode } from 'react';

export const JournalView: (props: {
  objectIds?: readonly number[];
  friendId?: number;
  title?: string;
}) => ReactNode = () => null;
