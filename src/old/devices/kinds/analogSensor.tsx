import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Section } from '../../../ui/rows/Section';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LimitsSection } from '../parts/LimitsSection';
import { ObjectHead } from '../parts/ObjectHead';
import { bindSensor } from '../parts/sensorSetting';
import { DelaySection } from '../sensors/DelaySection';
import { ResetRow } from '../sensors/ResetRow';
import { UnitSection } from '../sensors/UnitSection';

const command = 'send_parameters_to_3x_sensor';
const minReading = -10_000;
const maxReading = 10_000;

/** A sensor that reports its value as a current of 4 to 20 mA. */
export default observer(function AnalogSensor({ holder }: HolderProps) {
  const unit = bindDevice(holder, { at: 'config.unit', type: 'text', command, missing: '%' });
  const readingAt4mA = bindDevice(holder, { at: 'config.min_measure_value', type: 'number', command });
  const readingAt20mA = bindDevice(holder, { at: 'config.max_measure_value', type: 'number', command });
  const lowLimit = bindSensor(holder, 'pm_min');
  const highLimit = bindSensor(holder, 'pm_max');
  const scale = {
    min: readingAt4mA.value ?? minReading,
    max: readingAt20mA.value ?? maxReading,
    step: 0.1,
    unit: unit.value,
  };
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} correctionUnit={unit.value!} />
      <DelaySection holder={holder} />
      <Section title={translate('Indication')} look="card">
        <NumberRow
          title={translate('Показания при 4мА')}
          bound={readingAt4mA}
          range={{ ...scale, min: minReading }}
          needsConnection
          id="device.lowest"
        />
        <NumberRow
          title={translate('Показания при 20мА')}
          bound={readingAt20mA}
          range={{ ...scale, max: maxReading }}
          needsConnection
          id="device.highest"
        />
        <ResetRow holder={holder} />
      </Section>
      <UnitSection bound={unit} />
      <LimitsSection
        low={lowLimit}
        high={highLimit}
        range={{ ...scale, gap: ((highLimit.value ?? 0) - (lowLimit.value ?? 0)) / 50 }}
      />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
