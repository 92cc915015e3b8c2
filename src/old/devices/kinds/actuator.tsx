import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { HistoryCard } from '../history/HistoryCard';
import { ModeSection } from '../outputs/ModeSection';
import { OutputHead } from '../outputs/OutputHead';
import { StateSection } from '../outputs/StateSection';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';

/** A device that is only on or off, such as a relay, a wireless socket or a valve. */
export default observer(function Actuator({ holder }: HolderProps) {
  return (
    <>
      <OutputHead holder={holder} />
      <StateSection holder={holder} />
      <General holder={holder} />
      <ModeSection holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
