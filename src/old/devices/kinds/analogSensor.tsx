import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { bindDevice } from '../../../core/objects/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Section } from '../../../ui/rows/Section';
import { HistoryCard } from '../history/HistoryCard';
import { CorrectionRow } from '../parts/CorrectionRow';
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
const lowest = -10_000;
const highest = 10_000;

/** A sensor that reports its value as a current of 4 to 20 mA. */
export default observer(function AnalogSensor({ holder }: HolderProps) {
  const unit = bindDevice(holder, { at: 'config.unit', type: 'text', command, missing: '%' });
  const atLowest = bindDevice(holder, { at: 'config.min_measure_value', type: 'number', command });
  const atHighest = bindDevice(holder, { at: 'config.max_measure_value', type: 'number', command });
  const low = bindSensor(holder, 'pm_min');
  const high = bindSensor(holder, 'pm_max');
  const scale = { min: atLowest.value ?? lowest, max: atHighest.value ?? highest, step: 0.1, unit: unit.value };
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder}>
        <CorrectionRow holder={holder} unit={unit.value!} />
      </General>
      <DelaySection holder={holder} />
      <Section title={translate('Indication')} look="card">
        <NumberRow
          title={translate('Показания при 4мА')}
          bound={atLowest}
          range={{ ...scale, min: lowest }}
          needsConnection
          id="device.lowest"
        />
        <NumberRow
          title={translate('Показания при 20мА')}
          bound={atHighest}
          range={{ ...scale, max: highest }}
          needsConnection
          id="device.highest"
        />
        <ResetRow holder={holder} />
      </Section>
      <UnitSection bound={unit} />
      <LimitsSection low={low} high={high} range={{ ...scale, gap: ((high.value ?? 0) - (low.value ?? 0)) / 50 }} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
