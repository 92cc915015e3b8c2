import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import { holdToRepeat } from './holdToRepeat';
import styles from './StepButton.module.css';

interface StepButtonProps {
  direction: 'down' | 'up';
  /** Returns whether a further step is possible. */
  onStep: (times: number) => boolean;
  isDisabled: boolean;
  /** While the number is being sent, the button ignores taps but keeps the focus. */
  isBusy?: boolean;
  /** Whether taps also count while the button is disabled or busy: `onStep` then tells the user why nothing changes. */
  explainsLock?: boolean;
  label?: string;
  id?: string;
}

/** The round minus or plus button beside a number. It repeats while held. */
export const StepButton = observer(function StepButton(props: StepButtonProps) {
  const { direction, onStep, isDisabled, isBusy = false, explainsLock = false, id } = props;
  const { label = translate(direction === 'up' ? 'Increase' : 'Decrease') } = props;
  const latestOnStep = useRef(onStep);
  const stopRepeating = useRef<() => boolean>(undefined);
  const wasHeld = useRef(false);
  const [isPressed, setPressed] = useState(false);
  useEffect(() => {
    latestOnStep.current = onStep;
  });
  useEffect(() => () => void stopRepeating.current?.(), []);
  return (
    <Button
      className={styles.button!}
      aria-label={label}
      // A pending button wouldn't notice that the press has ended.
      isPending={isBusy && !isPressed && !explainsLock}
      isDisabled={isDisabled && !isBusy && !explainsLock}
      data-locked={isDisabled || undefined}
      onPressChange={setPressed}
      onPressStart={() => {
        stopRepeating.current = isDisabled ? undefined : holdToRepeat((times) => latestOnStep.current(times));
      }}
      onPressEnd={() => {
        wasHeld.current = stopRepeating.current?.() ?? false;
      }}
      onPress={() => wasHeld.current || onStep(1)}
      data-testid={id}
    >
      <Icon name={direction === 'up' ? 'plus' : 'minus'} size={22} />
    </Button>
  );
});
