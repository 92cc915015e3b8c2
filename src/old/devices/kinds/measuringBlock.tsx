import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { kindCodeOf } from '../../../core/model/old/kinds';
import { MeasuringBlockRecord } from '../../../core/model/old/records/devices';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { ObjectHead } from '../parts/ObjectHead';
import { ColdJunction } from '../sensors/ColdJunction';
import { DelaySection } from '../sensors/DelaySection';
import { inputKind } from '../sensors/inputKind';
import { InputTypeRow } from '../sensors/InputTypeRow';
import { ScaledInput } from '../sensors/ScaledInput';
import { StateField } from '../sensors/StateField';
import { TemperatureInput } from '../sensors/TemperatureInput';

const universalBlock = 1893;
const contactWithNames = 3001;
const [firstThermocouple, lastThermocouple] = [2005, 2014];

/** One input of a measuring block. Its settings depend on the type of the connected sensor. */
export default observer(function MeasuringBlock({ holder }: HolderProps) {
  const { record } = holder;
  const type = (record instanceof MeasuringBlockRecord && record.inputType) || 0;
  const kind = inputKind(type);
  const isThermocouple = kindCodeOf(record) === universalBlock && type >= firstThermocouple && type <= lastThermocouple;
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder}>
        <InputTypeRow holder={holder} />
      </General>
      {isThermocouple && <ColdJunction holder={holder} />}
      {kind === 'scaled' && <ScaledInput holder={holder} />}
      {kind === 'temperature' && <TemperatureInput holder={holder} />}
      {kind === 'contact' && <DelaySection holder={holder} />}
      {type === contactWithNames && (
        <Section title={translate('Состояния')} look="card">
          <StateField holder={holder} index={0} colour="cnx" label={translate('First state')} />
          <StateField holder={holder} index={1} colour="brk" label={translate('Second state')} />
        </Section>
      )}
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
