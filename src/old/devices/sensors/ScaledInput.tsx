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
const widest = 3200;
const shortText = limitText({ characters: 5 });

/** An input that measures a current, a voltage or a resistance, and shows it on a scale that the user sets. */
export const ScaledInput = observer(function ScaledInput({ holder }: HolderProps) {
  const bindScale = (end: 'min' | 'max') =>
    bindDevice(holder, {
      at: `config.remap.linear_${end}`,
      type: 'number',
      command,
      param: `sensor_linear_remap.${end}`,
    });
  const units = bindDevice(holder, {
    at: 'config.remap.units',
    type: 'text',
    command,
    param: 'sensor_remap_units',
    missing: '',
  });
  const unit = units.value!;
  const [lowest, highest] = [bindScale('min'), bindScale('max')];
  const [low, high] = [bindSensor(holder, 'pm_min'), bindSensor(holder, 'pm_max')];
  const { value: from = -widest } = low;
  const { value: to = widest } = high;
  const distance = (high.value ?? 0) - (low.value ?? 0);
  const [min, max] = (holder.record as MeasuringBlockRecord).inputRange;
  return (
    <>
      <Section title={translate('Показания')} look="card">
        <NumberRow
          title={translate('Показания при мин значении')}
          bound={lowest}
          range={{ min: -widest, max: Math.min(Math.trunc(to), widest) - 1, step: 1, unit }}
          needsConnection
          id="device.lowest"
        />
        <NumberRow
          title={translate('Показания при макс значении')}
          bound={highest}
          range={{ min: Math.max(Math.trunc(from), -widest) + 1, max: widest, step: 1, unit }}
          needsConnection
          id="device.highest"
        />
        <CorrectionRow holder={holder} unit={unit} />
      </Section>
      <UnitSection bound={units} filter={shortText} />
      <DelaySection holder={holder} />
      <LimitsSection
        low={low}
        high={high}
        range={{
          min: lowest.value ?? min,
          max: highest.value ?? max,
          step: 0.1,
          gap: distance > 10 ? distance / 10 : 0.1,
          unit,
        }}
      />
      <PollingSection holder={holder} />
    </>
  );
});
