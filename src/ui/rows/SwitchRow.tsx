import { observer } from 'mobx-react-lite';
import { useId } from 'react';
import { Switch } from 'react-aria-components/Switch';
import type { Bound } from '../../core/bound';
import { CommandOutline } from '../motion/CommandOutline';
import { useLock } from './ConnectionScope';
import { type RowContent, RowFrame } from './RowFrame';
import styles from './SwitchRow.module.css';
import { useChange } from './useChange';

interface SwitchRowProps extends Omit<RowContent, 'trailing'> {
  bound: Bound<boolean>;
  needsConnection?: boolean;
  /** Read-only while its command is in flight. */
  isLockedWhileBusy?: boolean;
  id?: string;
}

/** A tap on a disabled switch only tells the user why. */
export const SwitchRow = observer(function SwitchRow({
  bound,
  needsConnection,
  isLockedWhileBusy,
  id,
  ...content
}: SwitchRowProps) {
  const lock = useLock({ needsConnection, isDisabled: !bound.isEnabled, whyNot: bound.whyNot });
  const { set, hasFailed } = useChange(bound);
  const titleId = useId();
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={hasFailed}>
      <RowFrame
        {...content}
        titleId={titleId}
        // In the old cabinet, only the switch itself shows that it is locked: it is red.
        isDimmed={!!lock && !needsConnection}
        trailing={
          <Switch
            className={styles.switch!}
            aria-labelledby={titleId}
            isSelected={bound.value ?? false}
            isReadOnly={!!isLockedWhileBusy && bound.isBusy}
            onChange={(isOn) => (lock ? lock.explain?.() : set(isOn))}
            data-locked={!!lock && needsConnection}
            data-testid={id}
          >
            <span className={styles.track} />
          </Switch>
        }
      />
    </CommandOutline>
  );
});
