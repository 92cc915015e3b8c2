import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { Slider, SliderThumb, SliderTrack } from 'react-aria-components/Slider';
import { roundTo } from './number';
import type { NumberDraft } from './numberDraft';
import styles from './NumberSlider.module.css';

interface Thumb {
  draft: NumberDraft;
  /** Names the thumb if there are two. */
  label?: string;
  /** The thumb's position while there is no value. */
  home: number;
  /** The thumb's own minimum. */
  floor?: number;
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
  /** The colours of the track before, between and after the thumbs. */
  colours: string[];
  marks: Mark[];
}

export const NumberSlider = observer(function NumberSlider(props: NumberSliderProps) {
  const { label, thumbs, min, max, step, colours, marks } = props;
  const { decimals } = thumbs[0]!.draft.rules;
  const isPointing = useRef(false);
  const hold = (value: number) => Math.min(Math.max(roundTo(value, decimals), min), max);
  const places = thumbs.map(({ draft, home }) => hold(draft.value ?? home));
  const percent = (value: number) => (100 * (value - min)) / (max - min);

  // React Aria's slider would round all thumbs to its step, even those at rest. So its step is the smallest unit, and
  // only the moving thumb is rounded to the real step.
  const move = (next: number[]) => {
    const at = next.findIndex((value, index) => roundTo(value, decimals) !== places[index]);
    if (at < 0) return;
    const { draft, floor = min } = thumbs[at]!;
    const way = next[at]! - places[at]!;
    if (isPointing.current) {
      const steps = Math.round((next[at]! - min) / step);
      draft.drag(Math.max(next[at] === max ? max : hold(min + steps * step), floor));
    } else {
      draft.drag(Math.max(hold(places[at]! + Math.sign(way) * Math.max(Math.abs(way), step)), floor));
      draft.endDrag();
    }
  };
  const end = () => {
    isPointing.current = false;
    for (const { draft } of thumbs) draft.endDrag();
  };

  const stops = [0, ...places.map(percent), 100];
  const track = colours.map((colour, at) => `${colour} ${stops[at]}% ${stops[at + 1]}%`).join(', ');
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
        value={places}
        onChange={move}
        onChangeEnd={end}
        isDisabled={!thumbs.every(({ draft }) => draft.bound.isEnabled)}
      >
        <SliderTrack className={styles.track!} style={{ '--track': `linear-gradient(90deg, ${track})` }}>
          {thumbs.map((thumb, at) => (
            <SliderThumb
              key={at}
              index={at}
              aria-label={thumb.label}
              className={styles.thumb!}
              // Of two thumbs at one place, the one with more room is on top.
              style={{ zIndex: !at && places[0]! - min > max - places[0]! ? 1 : undefined }}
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
