import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { stepLabel } from '../../../../../controls/stepping/SetpointStepper';
import type { Stepping } from '../../../../../controls/stepping/stepping';
import { Icon } from '../../../../../ui/icons/Icon';
import styles from './TapButton.module.css';

interface TapButtonProps {
  stepping: Stepping;
  direction: 'down' | 'up';
  isDisabled?: boolean;
  id?: string;
}

/** Changes a number by one step for each tap. The caller shows the number. */
export const TapButton = observer(function TapButton({ stepping, direction, isDisabled, id }: TapButtonProps) {
  const { isBusy } = stepping.bound;
  return (
    <Button
      className={styles.tap!}
      isPending={isBusy}
      isDisabled={isDisabled || (!stepping.canStep && !isBusy)}
      onPress={() => stepping.step(direction === 'up' ? 1 : -1)}
      aria-label={stepLabel(direction)}
      data-testid={id && `${id}.${direction}`}
    >
      <Icon name={direction === 'up' ? 'plus' : 'minus'} size={22} />
    </Button>
  );
});
