import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Bound } from '../../core/bound';
import { NumberEditor } from '../fields/NumberEditor';
import { useBeforeLeaving } from '../useBeforeLeaving';
import { ChoiceList, type Option } from './ChoiceList';
import styles from './TimedChoice.module.css';
import { TimedDraft } from './timedDraft';

interface TimedChoiceProps {
  bound: Bound<number>;
  /** Values with a meaning of their own, such as 0 for "hold". */
  fixedOptions: readonly Option<number>[];
  /** The label of the timed choice; without seconds while a fixed value is chosen. */
  label: (seconds?: number) => string;
  /** The seconds to start with after a fixed value; 1 by default. */
  initialSeconds?: number;
  min?: number;
  max: number;
  /** Further values that aren't times, and that can't be chosen here. */
  otherValues?: readonly number[];
  step?: number;
}

/** A fixed value or a number of seconds, for use in a `Section`. */
export const TimedChoice = observer(function TimedChoice(props: TimedChoiceProps) {
  const { bound, fixedOptions, label, initialSeconds, min = 0, max, otherValues = [], step = 1 } = props;
  const fixedValues = [...fixedOptions.map((option) => option.value), ...otherValues];
  const [draft] = useState(() => new TimedDraft(bound, fixedValues, initialSeconds));
  // Each render may bring a new binding of the same value.
  Object.assign(draft, { bound, fixedValues });
  useBeforeLeaving(() => draft.flush());

  const { value, isTimed, seconds } = draft;
  const timedLabel = label(isTimed ? seconds : undefined);
  return (
    <>
      <ChoiceList<number | 'timed'>
        label={timedLabel}
        options={[...fixedOptions, { value: 'timed', label: timedLabel }]}
        value={isTimed ? 'timed' : value}
        onChoose={(choice) => draft.choose(choice)}
        isDisabled={!bound.isEnabled}
      />
      {isTimed && (
        <div className={styles.seconds}>
          <NumberEditor
            bound={{
              value: seconds,
              isBusy: false,
              isEnabled: bound.isEnabled,
              set: (next) => draft.setSeconds(next),
            }}
            range={{ min, max, step }}
            label={timedLabel}
            hasSlider
          />
        </div>
      )}
    </>
  );
});
