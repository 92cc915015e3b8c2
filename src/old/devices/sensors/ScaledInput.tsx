import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { adapted, type Bound } from '../../../core/bound';
import type { MeasuringBlockRecord } from '../../../core/model/old/records/devices';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { limitText } from '../../../ui/fields/inputFilters';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Section } from '../../../ui/rows/Section';
import { CorrectionRow } from '../parts/CorrectionRow';
import { LimitsRow } from '../parts/LimitsSection';
import { bindSensor } from '../parts/sensorSetting';
import { DelaySection } from './DelaySection';
import { PollingSection } from './PollingSection';
import { UnitSection } from './UnitSection';

const command = 'send_parameters_to_3x_sensor';
const readingLimit = 3200;
const limitUnit = limitText({ characters: 5 });

/** An input that measures a current, a voltage or a resistance, and shows it on a scale that the user sets. */
export const ScaledInput = observer(function ScaledInput({ holder }: HolderProps) {
  const unitBound = bindDevice(holder, {
    at: 'config.remap.units',
    type: 'text',
    command,
    param: 'sensor_remap_units',
    missing: '',
  });
  const unit = unitBound.value!;
  return (
    <>
      <ScaleSection holder={holder} unit={unit} />
      <UnitSection bound={unitBound} filter={limitUnit} />
      <DelaySection holder={holder}>
        <AlarmLimits holder={holder} unit={unit} />
      </DelaySection>
      <PollingSection holder={holder} />
    </>
  );
});

const bindScaleEnd = (holder: ObjectHolder, end: 'min' | 'max') =>
  bindDevice(holder, {
    at: `config.remap.linear_${end}`,
    type: 'number',
    command,
    param: `sensor_linear_remap.${end}`,
  });

/** The end of the scale without its decimals. */
function bindWholeEnd(holder: ObjectHolder, end: 'min' | 'max'): Bound<number> {
  const bound = bindScaleEnd(holder, end);
  return adapted(bound, { value: Math.trunc(bound.value ?? 0) });
}

interface PartProps extends HolderProps {
  unit: string;
}

/** The ends of the scale, which contains the alarm limits. */
const ScaleSection = observer(function ScaleSection({ holder, unit }: PartProps) {
  const { value: lowLimit = -readingLimit } = bindSensor(holder, 'pm_min');
  const { value: highLimit = readingLimit } = bindSensor(holder, 'pm_max');
  return (
    <Section title={translate('Показания')} look="card">
      <NumberRow
        title={translate('Показания при мин значении')}
        bound={bindWholeEnd(holder, 'min')}
        range={{ min: -readingLimit, max: Math.min(Math.trunc(highLimit), readingLimit) - 1, step: 1, unit }}
        needsConnection
        id="device.lowest"
      />
      <NumberRow
        title={translate('Показания при макс значении')}
        bound={bindWholeEnd(holder, 'max')}
        range={{ min: Math.max(Math.trunc(lowLimit), -readingLimit) + 1, max: readingLimit, step: 1, unit }}
        needsConnection
        id="device.highest"
      />
      <CorrectionRow holder={holder} unit={unit} />
    </Section>
  );
});

const AlarmLimits = observer(function AlarmLimits({ holder, unit }: PartProps) {
  const [low, high] = [bindSensor(holder, 'pm_min'), bindSensor(holder, 'pm_max')];
  const distance = (high.value ?? 0) - (low.value ?? 0);
  const [min, max] = (holder.record as MeasuringBlockRecord).inputRange;
  const range = {
    min: bindScaleEnd(holder, 'min').value ?? min,
    max: bindScaleEnd(holder, 'max').value ?? max,
    step: 0.1,
    gap: distance > 10 ? distance / 10 : 0.1,
    unit,
  };
  return <LimitsRow title={translate('Пороги оповещений')} low={low} high={high} range={range} />;
});
