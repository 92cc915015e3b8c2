import { observer } from 'mobx-react-lite';
import { useId } from 'react';
import { bind, type Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { type NumberRange, roundTo, stepDecimals, withUnit, writeNumber } from './number';
import { highRules, lowRules, type NumberDraft, useDraft } from './numberDraft';
import { NumberInput } from './NumberInput';
import { NumberSlider } from './NumberSlider';
import styles from './RangeField.module.css';

interface RangeFieldProps {
  /** Either limit may be missing. */
  low?: Bound<number>;
  high?: Bound<number>;
  range: NumberRange;
  /** The ends of the slider, if they aren't those of the range. */
  scale?: readonly [number | undefined, number | undefined];
  lowLabel?: string;
  highLabel?: string;
}

const noLimit = bind<number>(
  () => undefined,
  () => undefined,
);

/** Edits a lower and an upper limit with a field each and a common slider. The limits can't cross. */
export const RangeField = observer(function RangeField(props: RangeFieldProps) {
  const { low, high, range, scale, lowLabel = translate('Min'), highLabel = translate('Max') } = props;
  const { min, max, step, decimals = stepDecimals(step) } = range;
  const rules = { min, max, decimals, toShown: (value: number) => Math.max(Math.min(value, max), min) };
  const lowDraft: NumberDraft = useDraft(
    low ?? noLimit,
    lowRules(rules, 0, () => highDraft),
  );
  const highDraft: NumberDraft = useDraft(
    high ?? noLimit,
    highRules(rules, 0, () => lowDraft),
  );
  const limits = [
    low && { draft: lowDraft, label: lowLabel, emptyValue: min, id: 'range.min.frame' },
    high && { draft: highDraft, label: highLabel, emptyValue: max, id: 'range.max.frame' },
  ];
  const trackColours = [low && 'var(--quiet)', 'var(--blue)', high && 'var(--quiet)'];
  return (
    <LimitsView
      limits={limits.filter((limit) => limit !== undefined)}
      range={{ ...range, ...sliderEnds(range, scale, [lowDraft.value, highDraft.value]) }}
      decimals={decimals}
      colours={trackColours.filter((colour) => colour !== undefined)}
    />
  );
});

/** The scale, clamped to the range and widened to include every value. Without two ends, the range replaces it. */
function sliderEnds(
  { min, max }: { min: number; max: number },
  scale: RangeFieldProps['scale'],
  values: (number | undefined)[],
): { min: number; max: number } {
  const ends = (scale ?? []).filter((end) => end !== undefined && Number.isFinite(end)) as number[];
  const clampedEnds = ends.map((end) => Math.min(Math.max(end, min), max));
  if (clampedEnds.length < 2 || clampedEnds[0] === clampedEnds[1]) return { min, max };
  const scaleValues = [...clampedEnds, ...values.filter((value) => value !== undefined)];
  return { min: Math.min(...scaleValues), max: Math.max(...scaleValues) };
}

interface LimitsViewProps {
  limits: { draft: NumberDraft; label: string; emptyValue: number; id: string }[];
  range: NumberRange;
  decimals: number;
  colours: string[];
  /** Puts the slider first, and each field before its name or, if its number was refused, before the reason. */
  isSliderFirst?: boolean;
}

export const LimitsView = observer(function LimitsView(props: LimitsViewProps) {
  const { limits, range, decimals, colours, isSliderFirst } = props;
  const { min, max, step, unit } = range;
  const pairId = useId();
  const writeMark = (value: number) => withUnit(writeNumber(value, decimals), unit);
  const slider = max > min && (
    <NumberSlider
      label={translate('Limits')}
      thumbs={limits}
      min={roundTo(min, decimals)}
      max={roundTo(max, decimals)}
      step={Math.max(step, 10 ** -decimals)}
      unit={unit}
      colours={colours}
      marks={[
        { value: min, text: writeMark(min), id: 'threshold.scale.min' },
        { value: max, text: writeMark(max), id: 'threshold.scale.max' },
      ]}
    />
  );
  const fields = limits.map(({ draft, label, id }) => {
    const { message } = draft;
    const messageId = `${pairId}.${id}`;
    const name = <span className={styles.label}>{limits.length > 1 && label}</span>;
    const field = <NumberInput draft={draft} id={id} label={label} unit={unit} describedBy={message && messageId} />;
    const reason = message && (
      <p className={styles.message} id={messageId} role="alert">
        {message}
      </p>
    );
    return (
      <div key={id} className={styles.limit}>
        {!isSliderFirst && name}
        {field}
        {reason || (isSliderFirst && name)}
      </div>
    );
  });
  return (
    <div
      className={`${styles.limits} ${isSliderFirst ? styles.sliderFirst : ''}`}
      data-busy={limits.some(({ draft }) => draft.bound.isBusy) || undefined}
    >
      {isSliderFirst && slider}
      {fields}
      {!isSliderFirst && slider}
    </div>
  );
});
