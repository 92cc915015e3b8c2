import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../core/texts/translate';
import { Editing } from '../frames/editing';
import { EditorPage } from '../frames/EditorPage';
import type { AppNavigator } from '../navigation/navigator';
import { Section } from '../rows/Section';
import styles from './limits.module.css';
import { localBound } from './localBound';
import { limitDecimals, type NumberRange } from './number';
import { highRules, lowRules, NumberDraft } from './numberDraft';
import { LimitsView } from './RangeField';

interface Limits {
  low: number;
  high: number;
}

interface EditedLimits extends NumberRange {
  /** Returns the current limits. A limit that was never set starts at its end of the range. */
  read: () => Partial<Limits>;
  title?: string;
  /** The minimum distance between the limits. */
  gap: number;
  sliderStep?: number;
}

interface LimitsPageProps extends EditedLimits {
  save: (limits: Partial<Limits>) => void;
  close: () => void;
}

/** Edits two limits within a range. An invalid initial limit is marked, and its end of the range counts instead. */
class LimitsEditor {
  readonly low: NumberDraft;
  readonly high: NumberDraft;
  readonly editing: Editing<unknown>;
  /** The limits as shown when they were last saved, at first the initial ones. */
  private savedLimits: { low?: unknown; high?: unknown };

  constructor(
    private readonly props: LimitsPageProps,
    decimals: number,
  ) {
    const { read, min, max, gap: requestedGap, close } = props;
    const { low = min, high = max } = read();
    // A gap as wide as the scale would leave no valid pair.
    const gap = requestedGap < max - min ? requestedGap : (max - min) / 10;
    const rules = { min, max, decimals, isStrict: true };
    this.low = new NumberDraft(
      localBound(low),
      lowRules(rules, gap, () => this.high),
    );
    this.high = new NumberDraft(
      localBound(high),
      highRules(rules, gap, () => this.low),
    );
    this.low.recheck();
    if (this.low.problem) this.low.bound.set(min);
    this.high.recheck();
    if (this.high.problem) this.high.bound.set(max);
    this.savedLimits = this.shownLimits;
    this.editing = new Editing<unknown>({
      read: () => this.shownLimits,
      endTyping: () => {
        this.low.endTyping();
        this.high.endTyping();
      },
      isValid: () => !this.low.problem && !this.high.problem,
      onBack: (limits) => this.save(limits as Limits),
      close,
    });
  }

  private get shownLimits() {
    return { low: this.low.result, high: this.high.result };
  }

  private save(shownLimits: Limits): void {
    const { savedLimits } = this;
    const currentLimits = this.props.read();
    const low = shownLimits.low === savedLimits.low ? currentLimits.low : shownLimits.low;
    const high = shownLimits.high === savedLimits.high ? currentLimits.high : shownLimits.high;
    // Another phone may have moved the unedited limit past the edited one. Then both are saved as shown here.
    const isCrossed = low !== undefined && high !== undefined && low >= high;
    this.props.save(isCrossed ? shownLimits : { low, high });
    this.savedLimits = shownLimits;
  }
}

const LimitsPage = observer(function LimitsPage(props: LimitsPageProps) {
  const { title = translate('Limits'), step, sliderStep = 1 } = props;
  const { decimals = limitDecimals(step, true) } = props;
  const [{ low, high, editing }] = useState(() => new LimitsEditor(props, decimals));
  return (
    <EditorPage title={title} editing={editing}>
      <Section title={props.title && translate('Limits')} look="card">
        <div className={styles.editor}>
          <LimitsView
            limits={[
              { draft: low, label: translate('Alarm lower limit'), emptyValue: props.min, id: 'range.min.frame' },
              { draft: high, label: translate('Alarm upper limit'), emptyValue: props.max, id: 'range.max.frame' },
            ]}
            range={{ ...props, step: sliderStep }}
            decimals={decimals}
            colours={['var(--red)', 'var(--success)', 'var(--red)']}
            isSliderFirst
          />
        </div>
      </Section>
    </EditorPage>
  );
});

/**
 * Edits a pair of limits on a page of its own.
 * @param save Called with both limits if one has changed and both are valid, when the page is left or the app is
 * hidden. An unedited limit has its current value, or stays unset
 */
export function editLimits(
  navigator: AppNavigator,
  limits: EditedLimits,
  save: (limits: Partial<Limits>) => void,
): void {
  void navigator.push(LimitsPage, { ...limits, save }, { title: limits.title });
}
