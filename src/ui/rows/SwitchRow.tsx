import { observer } from 'mobx-react-lite';
import { useId } from 'react';
import { Switch } from 'react-aria-components/Switch';
import type { Bound } from '../../core/bound';
import { useLock } from './ConnectionScope';
import { type RowContent, RowFrame } from './RowFrame';
import styles from './SwitchRow.module.css';

interface SwitchRowProps extends Omit<RowContent, 'trailing'> {
  bound: Bound<boolean>;
  needsConnection?: boolean;
  id?: string;
}

/** A switch that can't be used stays where it is and says why. */
export const SwitchRow = observer(function SwitchRow({ bound, needsConnection, id, ...content }: SwitchRowProps) {
  const lock = useLock({ needsConnection, isDisabled: !bound.isEnabled, whyNot: bound.whyNot });
  const titleId = useId();
  return (
    <RowFrame
      {...content}
      titleId={titleId}
      isDimmed={!!lock}
      trailing={
        <Switch
          className={styles.switch!}
          aria-labelledby={titleId}
          isSelected={bound.value ?? false}
          onChange={(isOn) => (lock ? lock.explain?.() : bound.set(isOn))}
          data-locked={!!lock}
          data-testid={id}
        >
          <span className={styles.track} />
        </Switch>
      }
    />
  );
});
