import { observer } from 'mobx-react-lite';
import { BoilerFault } from '../../../controls/old/BoilerFault';
import { explainLostLink, isBoilerLost } from '../../../controls/old/boilerLink';
import { BoilerIcons, BoilerReadings } from '../../../controls/old/BoilerReadings';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeVariant } from '../../../core/model/old/heatingProgramme';
import { controlDeviceOf } from '../../../core/model/old/records/parse';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { translate } from '../../../core/texts/translate';
import { explain } from '../../../ui/basics/explain';
import { useServices } from '../../../ui/services';
import { Facts } from '../parts/Facts';
import { StateBox } from '../parts/StateBox';
import styles from './ProgrammeStatus.module.css';
import { statusFacts } from './statusFacts';

/** The head of a heating programme's page: its state, temperatures and errors, and those of its boiler. */
export const ProgrammeStatus = observer(function ProgrammeStatus({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { record, boiler: adapter } = holder;
  const { facts, emergency } = statusFacts(record, adapter?.record ?? controlDeviceOf(record));
  const hasLostBoiler = adapter && programmeVariant(record) === 'classic' && isBoilerLost(adapter.record);
  const explainAlert = hasLostBoiler
    ? () => explainLostLink(navigator, adapter)
    : emergency && (() => void explain(navigator, emergency));
  const title = emergency?.title ?? translate('Нет связи с котлом');
  return (
    <section className={styles.status} data-testid="programme.status">
      <StateBox
        state={record.stateName}
        colour={stateTextColour(record, app.theme.isDark)}
        alert={explainAlert && { title, explain: explainAlert, id: 'programme.emergency' }}
      />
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
