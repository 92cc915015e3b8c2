import type { ReactNode } from 'react';
import { SheetFrame } from '../frames/SheetFrame';
import type { AppNavigator } from '../navigation/navigator';
import { ChoiceList, type Option } from './ChoiceList';
import styles from './pickOption.module.css';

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

function OptionSheet<T>(props: OptionQuestion<T> & { close: (value?: T) => void }) {
  const { title, options, value, describe, id, close } = props;
  return (
    <SheetFrame title={title} onCancel={() => close()}>
      <div className={styles.options}>
        <ChoiceList
          label={title}
          options={describe ? options.map((option) => ({ ...option, description: describe(option.value) })) : options}
          value={value}
          onChoose={close}
          autoFocus
          id={id}
        />
      </div>
    </SheetFrame>
  );
}

/** Asks for one of some options; tells also the one already chosen, and undefined when the sheet is left. */
export function pickOption<T>(navigator: AppNavigator, question: OptionQuestion<T>): Promise<T | undefined> {
  return navigator.sheet(OptionSheet<T>, question) as Promise<T | undefined>;
}
