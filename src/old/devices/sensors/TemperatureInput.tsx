import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { MeasuringBlockRecord } from '../../../core/model/old/records/devices';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { CorrectionRow } from '../parts/CorrectionRow';
import { LimitsRow } from '../parts/LimitsSection';
import { bindSensor } from '../parts/sensorSetting';
import { DelaySection } from './DelaySection';
import { PollingSection } from './PollingSection';

const unit = '°C';

/** An input that measures a temperature. */
export const TemperatureInput = observer(function TemperatureInput({ holder }: HolderProps) {
  const [min, max] = (holder.record as MeasuringBlockRecord).inputRange;
  return (
    <>
      <Section title={translate('Показания')} look="card">
        <CorrectionRow holder={holder} unit={unit} />
      </Section>
      <DelaySection holder={holder}>
        <LimitsRow
          title={translate('Пороги оповещений')}
          low={bindSensor(holder, 'pm_min')}
          high={bindSensor(holder, 'pm_max')}
          range={{ min, max, step: 0.1, gap: 2.1, unit }}
        />
      </DelaySection>
      <PollingSection holder={holder} />
    </>
  );
});
