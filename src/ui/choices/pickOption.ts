import type { ReactNode } from 'react';
import { lazy } from '../navigation/lazy';
import type { AppNavigator } from '../navigation/navigator';
import type { Option } from './ChoiceList';

const OptionSheet = lazy(() => import('./OptionSheet'));

export interface OptionQuestion<T> {
  title: string;
  options: readonly Option<T>[];
  /** If this is a getter, the open sheet follows it. */
  value?: T;
  /** Returns the description below an option. */
  describe?: (value: T) => ReactNode;
  /** The prefix of the options' test ids. */
  id?: string;
}

/** Asks for an option. Resolves with it even if it was chosen already, or with undefined if the sheet is closed. */
export function pickOption<T>(navigator: AppNavigator, question: OptionQuestion<T>): Promise<T | undefined> {
  return navigator.sheet(OptionSheet, question as OptionQuestion<unknown>) as Promise<T | undefined>;
}
