import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { ObjectHead } from '../parts/ObjectHead';
import { DelaySection } from '../sensors/DelaySection';
import { LimitSection } from '../sensors/LimitSection';

const unit = '%';

/** The charge of a controller's battery. */
export default observer(function BatterySensor({ holder }: HolderProps) {
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} correctionUnit={unit} />
      <DelaySection holder={holder} />
      <LimitSection
        holder={holder}
        heading={translate('Пороги оповещений')}
        limit="pm_min"
        range={{ min: 0, max: 100, step: 1, decimals: 1, unit }}
        colouring="redGreen"
      />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
