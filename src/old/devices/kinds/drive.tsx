import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { HistoryCard } from '../history/HistoryCard';
import { ModeSection } from '../outputs/ModeSection';
import { OutputHead } from '../outputs/OutputHead';
import { StateSection } from '../outputs/StateSection';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LoraMaster } from '../parts/LoraMaster';

/** An output that is connected by radio. */
export default observer(function Drive({ holder }: HolderProps) {
  return (
    <>
      <OutputHead holder={holder} />
      <StateSection holder={holder} />
      <General holder={holder} />
      <ModeSection holder={holder} />
      <LoraMaster holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
