import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { BoilerRows } from '../boilerAdapter/BoilerRows';
import { ControlSection } from '../boilerAdapter/ControlSection';
import { BurnerSections, CoolantSection, CurveSection, PressureSection } from '../boilerAdapter/HeatingSections';
import { HotWaterSection } from '../boilerAdapter/HotWaterSection';
import { canReset } from '../boilerAdapter/modes';
import { StateSection } from '../boilerAdapter/StateSection';
import { HistoryCard } from '../history/HistoryCard';
import { BoilerReset } from '../parts/BoilerReset';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';

/** An adapter that controls a boiler over the boiler's own bus. */
export default observer(function BoilerAdapter({ holder }: HolderProps) {
  return (
    <>
      <StateSection holder={holder} />
      {canReset(holder.record) && <BoilerReset adapter={holder} needsConnection id="boiler.reset" />}
      <ControlSection holder={holder} />
      <General holder={holder} firstRow={<BoilerRows holder={holder} />} />
      <BurnerSections holder={holder} />
      <CoolantSection holder={holder} />
      <PressureSection holder={holder} />
      <CurveSection holder={holder} />
      <HotWaterSection holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
