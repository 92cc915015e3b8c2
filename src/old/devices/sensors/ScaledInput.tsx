import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import type { MeasuringBlockRecord } from '../../../core/model/records/devices';
import { bindDevice } from '../../../core/objects/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { limitText } from '../../../ui/fields/inputFilters';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Section } from '../../../ui/rows/Section';
import { CorrectionRow } from '../parts/CorrectionRow';
import { LimitsSection } from '../parts/LimitsSection';
import { bindSensor } from '../parts/sensorSetting';
import { DelaySection } from './DelaySection';
import { PollingSection } from './PollingSection';
import { UnitSection } from './UnitSection';

const command = 'send_parameters_to_3x_sensor';
const readingLimit = 3200;
const limitUnit = limitText({ characters: 5 });

/** An input that measures a current, a voltage or a resistance, and shows it on a scale that the user sets. */
export const ScaledInput = observer(function ScaledInput({ holder }: HolderProps) {
  const bindScale = (end: 'min' | 'max') =>
    bindDevice(holder, {
      at: `config.remap.linear_${end}`,
      type: 'number',
      command,
      param: `sensor_linear_remap.${end}`,
    });
  const unitBound = bindDevice(holder, {
    at: 'config.remap.units',
    type: 'text',
    command,
    param: 'sensor_remap_units',
    missing: '',
  });
  const unit = unitBound.value!;
  const [minReading, maxReading] = [bindScale('min'), bindScale('max')];
  const [lowLimit, highLimit] = [bindSensor(holder, 'pm_min'), bindSensor(holder, 'pm_max')];
  const { value: from = -readingLimit } = lowLimit;
  const { value: to = readingLimit } = highLimit;
  const distance = (highLimit.value ?? 0) - (lowLimit.value ?? 0);
  const [min, max] = (holder.record as MeasuringBlockRecord).inputRange;
  return (
    <>
      <Section title={translate('Показания')} look="card">
        <NumberRow
          title={translate('Показания при мин значении')}
          bound={minReading}
          range={{ min: -readingLimit, max: Math.min(Math.trunc(to), readingLimit) - 1, step: 1, unit }}
          needsConnection
          id="device.lowest"
        />
        <NumberRow
          title={translate('Показания при макс значении')}
          bound={maxReading}
          range={{ min: Math.max(Math.trunc(from), -readingLimit) + 1, max: readingLimit, step: 1, unit }}
          needsConnection
          id="device.highest"
        />
        <CorrectionRow holder={holder} unit={unit} />
      </Section>
      <UnitSection bound={unitBound} filter={limitUnit} />
      <DelaySection holder={holder} />
      <LimitsSection
        low={lowLimit}
        high={highLimit}
        range={{
          min: minReading.value ?? min,
          max: maxReading.value ?? max,
          step: 0.1,
          gap: distance > 10 ? distance / 10 : 0.1,
          unit,
        }}
      />
      <PollingSection holder={holder} />
    </>
  );
});
