import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { BoilerFault } from '../../../controls/old/BoilerFault';
import { explainLostLink, isBoilerLost } from '../../../controls/old/boilerLink';
import { BoilerIcons, BoilerReadings } from '../../../controls/old/BoilerReadings';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeVariant } from '../../../core/model/old/heatingProgramme';
import { controlDeviceOf } from '../../../core/model/old/records/parse';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { translate } from '../../../core/texts/translate';
import { explain } from '../../../ui/basics/explain';
import { Icon } from '../../../ui/icons/Icon';
import { useServices } from '../../../ui/services';
import { StateBanner } from '../../../ui/states/StateBanner';
import { Facts } from '../parts/Facts';
import { textOnState } from '../parts/textOnState';
import styles from './ProgrammeStatus.module.css';
import { statusFacts } from './statusFacts';

/** The head of a heating programme's page: its state, temperatures and errors, and those of its boiler. */
export const ProgrammeStatus = observer(function ProgrammeStatus({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { record, boiler: adapter } = holder;
  const { facts, emergency } = statusFacts(record, adapter?.record ?? controlDeviceOf(record));
  const hasLostBoiler = adapter && programmeVariant(record) === 'classic' && isBoilerLost(adapter.record);
  const explainEmergency = hasLostBoiler
    ? () => explainLostLink(navigator, adapter)
    : emergency && (() => void explain(navigator, emergency));
  const colour = stateTextColour(record, app.theme.isDark);
  return (
    <section className={styles.status} data-testid="programme.status">
      <div className={styles.head} style={{ '--on-state': textOnState(colour) }}>
        <StateBanner label={record.stateName} colour={colour} />
        {explainEmergency && (
          <Button
            className={styles.emergency!}
            aria-label={emergency?.title ?? translate('Нет связи с котлом')}
            onPress={explainEmergency}
            data-testid="programme.emergency"
          >
            <Icon name="alert" size={26} />
          </Button>
        )}
      </div>
      <Facts facts={facts} />
      {adapter && (
        <>
          <BoilerReadings adapter={adapter} isInProgramme />
          <BoilerIcons adapter={adapter} />
          <BoilerFault adapter={adapter} isInProgramme />
        </>
      )}
    </section>
  );
});
