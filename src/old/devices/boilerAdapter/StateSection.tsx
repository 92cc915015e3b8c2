import { observer } from 'mobx-react-lite';
import { BoilerFault } from '../../../controls/old/BoilerFault';
import { explainLostLink, hasLostLink, lostLinkHelp } from '../../../controls/old/boilerLink';
import { BoilerIcons, BoilerReadings } from '../../../controls/old/BoilerReadings';
import type { HolderProps } from '../../../controls/old/showRecord';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { ProgrammeLink } from '../parts/ObjectHead';
import { StateBox } from '../parts/StateBox';

/** The head of an adapter's page: its state, the boiler's readings and faults, and the programme that uses it. */
export const StateSection = observer(function StateSection({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { record } = holder;
  const alert = hasLostLink(record)
    ? {
        title: lostLinkHelp(record).title,
        explain: () => explainLostLink(navigator, holder),
        id: 'boiler.lostLink',
      }
    : undefined;
  return (
    <Section look="card">
      <StateBox
        state={record.name}
        colour={stateTextColour(record, app.theme.isDark)}
        caption={record.stateName}
        alert={alert}
      />
      <div>
        <BoilerReadings adapter={holder} />
        <BoilerIcons adapter={holder} />
        <BoilerFault adapter={holder} />
        <ProgrammeLink holder={holder} />
      </div>
    </Section>
  );
});
