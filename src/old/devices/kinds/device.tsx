import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { DeviceRecord } from '../../../core/model/old/records/devices';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { ObjectHead } from '../parts/ObjectHead';

/** The generic view of objects whose kind has none of its own. */
export default observer(function Device({ holder }: HolderProps) {
  return (
    <>
      <ObjectHead holder={holder} />
      {holder.record instanceof DeviceRecord && <General holder={holder} />}
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
