import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LimitsSection } from '../parts/LimitsSection';
import { LoraMaster } from '../parts/LoraMaster';
import { ObjectHead } from '../parts/ObjectHead';
import { bindSensor } from '../parts/sensorSetting';
import { DelaySection } from '../sensors/DelaySection';
import { CircuitRow } from '../thermostat/CircuitRow';

const range = { min: -40, max: 100, step: 0.1, gap: 2.1, unit: '°' };

/** A room thermostat that is connected by radio. */
export default observer(function Thermostat({ holder }: HolderProps) {
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} correctionUnit={range.unit} />
      <DelaySection holder={holder} />
      <LimitsSection low={bindSensor(holder, 'pm_min')} high={bindSensor(holder, 'pm_max')} range={range} />
      <Section title={translate('Circuit binding')} look="card">
        <CircuitRow holder={holder} title={translate('Выберите программу')} slot="prog_therm" />
      </Section>
      <LoraMaster holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
