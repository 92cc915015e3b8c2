import { useState } from 'react';
import { translate } from '../../core/texts/translate';
import { Editing } from '../frames/editing';
import { EditorPage } from '../frames/EditorPage';
import type { AppNavigator } from '../navigation/navigator';
import { Section } from '../rows/Section';
import styles from './limits.module.css';
import { localBound } from './localBound';
import { limitDecimals, type NumberRange } from './number';
import { NumberDraft } from './numberDraft';
import { type Colouring, NumberView } from './NumberEditor';

interface EditedNumber extends NumberRange {
  title: string;
  /** Without a value, the editor starts at the lowest number. */
  value: number | undefined;
  /** Shown under the field while its number is valid. */
  hint?: string;
  /** Shown under the card. */
  description?: string;
  /** The slider's minimum; the field accepts lower numbers. */
  floor?: number;
  colouring?: Colouring;
}

interface NumberPageProps extends EditedNumber {
  save: (value: number) => void;
  close: () => void;
}

function NumberPage(props: NumberPageProps) {
  const { title, value, hint, description, floor, colouring = 'green', save, close, ...range } = props;
  const { min, max, step, decimals = limitDecimals(step, false) } = range;
  const isLimit = colouring !== 'green';
  const [{ draft, editing }] = useState(() => {
    const draft = new NumberDraft(localBound(value), { min, max, decimals, isStrict: true, emptyValue: min });
    if (!isLimit && value !== undefined) draft.recheck();
    const editing = new Editing({
      read: () => draft.result,
      endTyping: () => draft.endTyping(),
      isValid: () => !draft.problem,
      onBack: (result) => save(result as number),
      close,
    });
    return { draft, editing };
  });
  return (
    <EditorPage title={title} editing={editing}>
      <Section title={isLimit ? translate('Limits') : undefined} look="card" footer={description}>
        <div className={styles.editor}>
          <NumberView
            draft={draft}
            range={range}
            label={title}
            hint={hint}
            sliderMin={floor}
            scaleUnit={range.unit}
            colouring={colouring}
            hasSlider
          />
        </div>
      </Section>
    </EditorPage>
  );
}

/**
 * Edits a number on a page of its own.
 * @param save Called with a changed and valid number when the page is left or the app is hidden
 */
export function editNumber(
  navigator: AppNavigator,
  number: EditedNumber,
  save: (value: number) => void,
): Promise<undefined> {
  return navigator.push(NumberPage, { ...number, save }, { title: number.title });
}
