import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { stateTextColour } from '../../../core/model/stateColours';
import { useApp } from '../../../ui/appContext';
import { useLock } from '../../../ui/rows/ConnectionScope';
import { StateBanner } from '../../../ui/states/StateBanner';
import { luminance } from '../../../ui/theme/colours';
import styles from './StateHead.module.css';

interface StateHeadProps extends HolderProps {
  /** In place of that of the state that the record tells. */
  colour?: string;
  /** A tap switches the programme, as long as its controller can be reached. */
  onPress: () => void;
  id: string;
}

/** The state of a programme in large letters on its colour: the head of its page. */
export const StateHead = observer(function StateHead({ holder, onPress, id, ...props }: StateHeadProps) {
  const { theme } = useApp();
  const lock = useLock({ needsConnection: true });
  const { colour = stateTextColour(holder.record, theme.isDark) } = props;
  return (
    <div className={styles.head} style={{ '--on-state': luminance(colour) > 0.5 ? '#111114' : '#fff' }}>
      <StateBanner
        label={holder.record.stateName}
        colour={colour}
        onPress={() => (lock ? lock.explain?.() : onPress())}
        id={id}
      />
    </div>
  );
});
