import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isKind } from '../../../core/model/old/kinds';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LimitsSection } from '../parts/LimitsSection';
import { LoraMaster } from '../parts/LoraMaster';
import { ObjectHead } from '../parts/ObjectHead';
import { bindSensor } from '../parts/sensorSetting';
import { DelaySection } from '../sensors/DelaySection';

/** A sensor of temperature or humidity. */
export default observer(function ClimateSensor({ holder }: HolderProps) {
  const isHumidity = isKind(holder.record, 'humiditySensor');
  const unit = isHumidity ? '%' : '°';
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} correctionUnit={unit} />
      <DelaySection holder={holder} />
      <LimitsSection
        low={bindSensor(holder, 'pm_min')}
        high={bindSensor(holder, 'pm_max')}
        range={{ min: isHumidity ? 0 : -40, max: 100, step: 0.1, gap: 2.1, unit }}
      />
      <LoraMaster holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
