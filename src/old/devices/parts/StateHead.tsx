import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { useApp } from '../../../ui/appContext';
import { useLock } from '../../../ui/rows/ConnectionScope';
import { StateBanner } from '../../../ui/states/StateBanner';
import styles from './StateHead.module.css';
import { textOnState } from './textOnState';

interface StateHeadProps extends HolderProps {
  /** Replaces the colour of the record's state. */
  colour?: string;
  /** Called by a tap, unless the controller is offline. */
  onPress?: () => void;
  id: string;
}

/** The head of an object's page: its state in large letters on its colour. */
export const StateHead = observer(function StateHead({ holder, onPress, id, ...props }: StateHeadProps) {
  const { theme } = useApp();
  const lock = useLock({ needsConnection: true });
  const { colour = stateTextColour(holder.record, theme.isDark) } = props;
  return (
    <div className={styles.head} style={{ '--on-state': textOnState(colour) }}>
      <StateBanner
        label={holder.record.stateName}
        colour={colour}
        onPress={onPress && (() => (lock ? lock.explain?.() : onPress()))}
        id={id}
      />
    </div>
  );
});
