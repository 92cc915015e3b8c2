import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { HistoryCard } from '../history/HistoryCard';
import { JournalSection } from '../parts/JournalSection';
import { GlobalSection, ManualSection, ResetSection } from '../programmes/circuit/basics';
import { CoolantSection, CurvesSection, SensorsSection } from '../programmes/circuit/coolant';
import {
  AntifreezeSection,
  AntilegionellaSection,
  EmergencySection,
  WarmPeriodSection,
} from '../programmes/circuit/protection';
import { PumpSection } from '../programmes/circuit/pump';
import { AutomaticSection, RequestsSection, ThermostatSection } from '../programmes/circuit/requests';
import { ControlTypeSections, SourceSection } from '../programmes/circuit/source';
import { ProgrammeModes } from '../programmes/modes/ProgrammeModes';
import { ProgrammeStatus } from '../programmes/ProgrammeStatus';

/** One heating circuit of a controller, with all its settings. */
export default observer(function Circuit({ holder }: HolderProps) {
  return (
    <>
      <ProgrammeStatus holder={holder} />
      <ResetSection holder={holder} />
      <GlobalSection holder={holder} />
      <ControlTypeSections holder={holder} />
      <SourceSection holder={holder} />
      <PumpSection holder={holder} />
      <ProgrammeModes holder={holder} />
      <WarmPeriodSection holder={holder} />
      <SensorsSection holder={holder} />
      <CoolantSection holder={holder} />
      <CurvesSection holder={holder} />
      <AutomaticSection holder={holder} />
      <ThermostatSection holder={holder} />
      <RequestsSection holder={holder} />
      <AntifreezeSection holder={holder} />
      <EmergencySection holder={holder} />
      <AntilegionellaSection holder={holder} />
      <ManualSection holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
    </>
  );
});
