import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { bind } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import type { AppNavigator } from '../navigation/navigator';
import { useBack } from '../navigation/page';
import { type NumberRange, stepDecimals } from './number';
import { useDraft } from './numberDraft';
import { NumberView } from './NumberEditor';
import styles from './pickNumber.module.css';

interface NumberQuestion extends NumberRange {
  title?: string;
  value: number | undefined;
  /** Stepping beyond one end continues at the other. */
  wraps?: boolean;
}

const NumberSheet = observer(function NumberSheet(props: NumberQuestion & { close: (value?: number) => void }) {
  const { title, value, wraps, close, ...range } = props;
  const { min, max, step, decimals = stepDecimals(step) } = range;
  const initialNumber = value ?? Math.max(0, min);
  const [changedNumber] = useState(() => observable.box<number>());
  const bound = bind<number>(
    () => changedNumber.get() ?? initialNumber,
    (next) => runInAction(() => changedNumber.set(next)),
  );
  const draft = useDraft(bound, { min, max, decimals, wraps, isSilent: true });
  const endTyping = () => {
    draft.endTyping();
    return changedNumber.get();
  };
  const confirm = () => close(endTyping() ?? (value === undefined ? initialNumber : undefined));
  useBack((isCancelled) => close(isCancelled ? undefined : endTyping()));
  return (
    <div className={styles.sheet}>
      {title && <h2 className={styles.title}>{title}</h2>}
      <div className={styles.stepper}>
        <NumberView draft={draft} range={range} label={title} onDone={confirm} hasAutoFocus />
      </div>
      <Button label={translate('Done')} onPress={confirm} id="editor.done" />
    </div>
  );
});

/**
 * Asks for a number in a sheet. Resolves with it if the user has changed it, however the sheet is closed, except by
 * Escape. "Done" and Enter also return an unchanged number if none was stored.
 */
export function pickNumber(navigator: AppNavigator, question: NumberQuestion): Promise<number | undefined> {
  return navigator.sheet(NumberSheet, question);
}
