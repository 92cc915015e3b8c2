import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { Slider, SliderThumb, SliderTrack } from 'react-aria-components/Slider';
import { roundTo, withUnit } from './number';
import type { NumberDraft } from './numberDraft';
import styles from './NumberSlider.module.css';

interface Thumb {
  draft: NumberDraft;
  /** Names the thumb if there are two. */
  label?: string;
  /** The thumb's position while there is no value. */
  emptyValue: number;
  /** The thumb's own minimum. */
  sliderMin?: number;
}

interface Mark {
  value: number;
  text: string;
  id?: string;
}

interface NumberSliderProps {
  label: string;
  /** From low to high. */
  thumbs: Thumb[];
  min: number;
  max: number;
  step: number;
  unit?: string;
  /** The colours of the track before, between and after the thumbs. */
  colours: string[];
  marks: Mark[];
}

export const NumberSlider = observer(function NumberSlider(props: NumberSliderProps) {
  const { label, thumbs, min, max, step, unit, colours, marks } = props;
  const { decimals } = thumbs[0]!.draft.rules;
  const isPointing = useRef(false);
  const clamp = (value: number) => Math.min(Math.max(roundTo(value, decimals), min), max);
  const thumbValues = thumbs.map(({ draft, emptyValue }) => clamp(draft.value ?? emptyValue));
  const percent = (value: number) => (100 * (value - min)) / (max - min);

  /** Rounds to the nearest step. The end of the slider can be reached even if it lies between two steps. */
  const nearestStep = (value: number) => (value === max ? max : clamp(min + Math.round((value - min) / step) * step));
  /** Returns where a key moves a thumb: at least by one step. */
  const stepTowards = (value: number, from: number) =>
    clamp(from + Math.sign(value - from) * Math.max(Math.abs(value - from), step));

  // React Aria's slider would round all thumbs to its step, even those at rest. So its step is the smallest unit, and
  // only the moving thumb is rounded to the real step.
  const moveThumb = (sliderValues: number[]) => {
    const thumbIndex = sliderValues.findIndex((value, index) => roundTo(value, decimals) !== thumbValues[index]);
    if (thumbIndex < 0) return;
    const { draft, sliderMin = min } = thumbs[thumbIndex]!;
    const value = sliderValues[thumbIndex]!;
    const target = isPointing.current ? nearestStep(value) : stepTowards(value, thumbValues[thumbIndex]!);
    draft.drag(Math.max(target, sliderMin));
    if (!isPointing.current) draft.endDrag();
  };
  const endDrag = () => {
    isPointing.current = false;
    for (const { draft } of thumbs) draft.endDrag();
  };

  const stops = [0, ...thumbValues.map(percent), 100];
  const trackColours = colours.map((colour, at) => `${colour} ${stops[at]}% ${stops[at + 1]}%`).join(', ');
  return (
    <div
      className={styles.slider}
      onPointerDownCapture={() => (isPointing.current = true)}
      // The browser has taken over the touch to scroll.
      onPointerCancelCapture={() => thumbs.forEach(({ draft }) => draft.dropDrag())}
    >
      <Slider
        aria-label={label}
        minValue={min}
        maxValue={max}
        step={10 ** -decimals}
        value={thumbValues}
        onChange={moveThumb}
        onChangeEnd={endDrag}
        isDisabled={!thumbs.every(({ draft }) => draft.bound.isEnabled)}
      >
        <SliderTrack className={styles.track!} style={{ '--track': `linear-gradient(90deg, ${trackColours})` }}>
          {thumbs.map((thumb, at) => (
            <SliderThumb
              key={at}
              index={at}
              aria-label={thumb.label}
              className={styles.thumb!}
              data-value={withUnit(thumb.draft.write(thumbValues[at]!), unit)}
              // Of two thumbs at one place, the one with more room is on top.
              style={{ zIndex: !at && thumbValues[0]! - min > max - thumbValues[0]! ? 1 : undefined }}
            />
          ))}
        </SliderTrack>
      </Slider>
      <div className={styles.marks} aria-hidden>
        {marks.map(({ value, text, id }) => (
          <span key={value} style={{ '--at': `${percent(value)}%` }} data-testid={id}>
            {text}
          </span>
        ))}
      </div>
    </div>
  );
});
