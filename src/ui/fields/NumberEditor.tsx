import { observer } from 'mobx-react-lite';
import { useContext, useId, useRef } from 'react';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { EntryContext, useBack, useNavigator } from '../navigation/page';
import { type NumberRange, scaleMarks, stepDecimals, withUnit } from './number';
import { type NumberDraft, useDraft } from './numberDraft';
import styles from './NumberEditor.module.css';
import { NumberInput, type NumberInputProps } from './NumberInput';
import { NumberSlider } from './NumberSlider';
import { StepButton } from './StepButton';

interface NumberEditorProps {
  bound: Bound<number>;
  range: NumberRange;
  label?: string;
  hasSlider?: boolean;
}

/** Edits a number with minus, field and plus, and optionally a slider. Refuses numbers outside the range. */
export const NumberEditor = observer(function NumberEditor({ bound, range, ...viewProps }: NumberEditorProps) {
  const { min, max, step, decimals = stepDecimals(step) } = range;
  const draft = useDraft(bound, { min, max, decimals, isStrict: true });
  const navigator = useNavigator();
  const entry = useContext(EntryContext)!;
  const refusedText = useRef<string>(undefined);
  // The first "Back" after an invalid number shows what is wrong with it, the second discards it.
  useBack(() => {
    if (!draft.problem || draft.text === refusedText.current) navigator.close(entry);
    else refusedText.current = draft.text;
  });
  return <NumberView draft={draft} range={range} {...viewProps} />;
});

/** How the slider's track is coloured below and above the value. */
export type Colouring = 'redGreen' | 'greenGrey' | 'green' | 'plain';

const trackColours: Record<Colouring, [before: string, after: string]> = {
  redGreen: ['var(--red)', 'var(--success)'],
  greenGrey: ['var(--success)', 'var(--quiet)'],
  green: ['var(--success)', 'var(--success)'],
  plain: ['var(--blue)', 'var(--quiet)'],
};

interface NumberViewProps extends Omit<NumberEditorProps, 'bound'>, Pick<NumberInputProps, 'onDone' | 'hasAutoFocus'> {
  draft: NumberDraft;
  hint?: string;
  sliderMin?: number;
  /** The unit at both ends of the slider's scale. */
  scaleUnit?: string;
  colouring?: Colouring;
}

export const NumberView = observer(function NumberView(props: NumberViewProps) {
  const { draft, range, label = translate('Value'), hasSlider, hint, sliderMin, colouring = 'plain' } = props;
  const { scaleUnit, onDone, hasAutoFocus } = props;
  const { min, max, message } = draft;
  const step = Math.max(range.step, 10 ** -draft.rules.decimals);
  const noteId = useId();
  const note = message ?? hint;
  const marks = hasSlider && max > min && Number.isFinite(max - min) ? scaleMarks(min, max) : [];
  const writeMark = marks.every(Number.isInteger) ? String : (value: number) => draft.write(value);
  return (
    <div className={styles.editor}>
      <div className={styles.line}>
        <StepButton
          direction="down"
          isDisabled={!draft.canStep(-1)}
          onStep={(times) => draft.step(-step * times)}
          id="editor.minus"
        />
        <NumberInput
          draft={draft}
          label={label}
          unit={range.unit}
          size="large"
          describedBy={note && noteId}
          onDone={onDone}
          hasAutoFocus={hasAutoFocus}
          id="editor.value"
        />
        <StepButton
          direction="up"
          isDisabled={!draft.canStep(1)}
          onStep={(times) => draft.step(step * times)}
          id="editor.plus"
        />
      </div>
      {note && (
        <p className={styles.note} id={noteId} data-wrong={!!message || undefined} role={message && 'alert'}>
          {note}
        </p>
      )}
      {marks.length > 0 && (
        <NumberSlider
          label={label}
          thumbs={[{ draft, emptyValue: min, sliderMin }]}
          min={min}
          max={max}
          step={step}
          unit={range.unit}
          colours={trackColours[colouring]}
          marks={marks.map((value) => ({
            value,
            text: withUnit(writeMark(value), value === min || value === max ? scaleUnit : undefined),
          }))}
        />
      )}
    </div>
  );
});
