import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { BoilerFault } from '../../../controls/old/BoilerFault';
import { explainLostLink, hasLostLink, lostLinkHelp } from '../../../controls/old/boilerLink';
import { BoilerIcons, BoilerReadings } from '../../../controls/old/BoilerReadings';
import type { HolderProps } from '../../../controls/old/showRecord';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { Icon } from '../../../ui/icons/Icon';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { textWidth } from '../../../ui/theme/textWidth';
import { ProgrammeLink } from '../parts/ObjectHead';
import { StateBox } from '../parts/StateBox';
import { textOnState } from '../parts/textOnState';
import styles from './boilerAdapter.module.css';

/** The head of an adapter's page: its state, the boiler's readings and faults, and the programme that uses it. */
export const StateSection = observer(function StateSection({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { record } = holder;
  const colour = stateTextColour(record, app.theme.isDark);
  return (
    <Section look="card">
      <div className={styles.head} style={{ '--width': textWidth(record.name || ' ', 700, 'Montserrat') }}>
        <StateBox state={record.name} colour={colour} caption={record.stateName} />
        {hasLostLink(record) && (
          <Button
            className={styles.alert!}
            style={{ color: textOnState(colour) }}
            aria-label={lostLinkHelp(record).title}
            onPress={() => explainLostLink(navigator, holder)}
            data-testid="boiler.lostLink"
          >
            <Icon name="alert" size={30} />
          </Button>
        )}
      </div>
      <div>
        <BoilerReadings adapter={holder} />
        <BoilerIcons adapter={holder} />
        <BoilerFault adapter={holder} />
        <ProgrammeLink holder={holder} />
      </div>
    </Section>
  );
});
