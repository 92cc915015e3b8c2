import { useState } from 'react';
import { Editing } from '../frames/editing';
import { EditorPage } from '../frames/EditorPage';
import type { AppNavigator } from '../navigation/navigator';
import { Section } from '../rows/Section';
import { localBound } from './localBound';
import { limitDecimals, type NumberRange } from './number';
import { type Colouring, NumberView } from './NumberEditor';
import { NumberDraft } from './numberDraft';
import styles from './limits.module.css';

interface EditedNumber extends NumberRange {
  title: string;
  value: number;
  /** Under the field, while nothing is wrong with it. */
  hint?: string;
  /** Under the card. */
  description?: string;
  /** The slider goes no lower; the field does. */
  floor?: number;
  colouring?: Colouring;
}

function NumberPage(props: EditedNumber & { close: (value?: number) => void }) {
  const { title, value, hint, description, floor, colouring = 'green', close, ...range } = props;
  const { min, max, step, decimals = limitDecimals(step, false) } = range;
  const [{ draft, editing }] = useState(() => {
    const draft = new NumberDraft(localBound(value), { min, max, decimals, isStrict: true });
    const editing = new Editing({
      read: () => draft.result,
      check: () => draft.endTyping(),
      savesOnBack: true,
      close: (result) => close(result as number | undefined),
    });
    return { draft, editing };
  });
  return (
    <EditorPage title={title} editing={editing}>
      <Section look="card" footer={description}>
        <div className={styles.editor}>
          <NumberView
            draft={draft}
            range={range}
            label={title}
            hint={hint}
            floor={floor}
            colouring={colouring}
            hasSlider
          />
        </div>
      </Section>
    </EditorPage>
  );
}

/** Edits a number on a page of its own, which is left only with a number in the range. Resolves with it if it has changed. */
export function editNumber(navigator: AppNavigator, number: EditedNumber): Promise<number | undefined> {
  return navigator.push(NumberPage, number, { title: number.title });
}
