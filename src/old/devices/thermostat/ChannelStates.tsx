import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Section } from '../../../ui/rows/Section';
import { StateBox } from '../parts/StateBox';
import { isAirChannel } from './channels';
import styles from './ChannelStates.module.css';

/** The current temperatures of a thermostat's air and floor sensors. */
export const ChannelStates = observer(function ChannelStates({ holder }: HolderProps) {
  const { theme } = useApp();
  return (
    <Section look="card">
      <div className={styles.states}>
        {holder.channels.map((channel) => (
          <StateBox
            key={channel.id}
            state={channel.record.stateName.trim() || '--'}
            colour={stateTextColour(channel.record, theme.isDark)}
            caption={translate(isAirChannel(channel.record) ? 'воздух' : 'пол')}
          />
        ))}
      </div>
    </Section>
  );
});
