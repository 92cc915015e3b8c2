import type { ReactNode } from 'react';
import { lazy } from '../navigation/lazy';
import type { AppNavigator } from '../navigation/navigator';
import type { Option } from './ChoiceList';

const OptionSheet = lazy(() => import('./OptionSheet'));

export interface OptionQuestion<T> {
  title: string;
  options: readonly Option<T>[];
  /** May be a getter: the open sheet follows it. */
  value?: T;
  /** What stands under an option. */
  describe?: (value: T) => ReactNode;
  /** What the options' identifiers begin with. */
  id?: string;
}

/** Asks for one of some options; tells also the one already chosen, and undefined when the sheet is left. */
export function pickOption<T>(navigator: AppNavigator, question: OptionQuestion<T>): Promise<T | undefined> {
  return navigator.sheet(OptionSheet, question as OptionQuestion<unknown>) as Promise<T | undefined>;
}
