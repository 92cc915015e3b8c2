import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { kindCodeOf } from '../../../core/model/kinds';
import { MeasuringBlockRecord } from '../../../core/model/records/devices';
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
import { InputTypeRow } from '../sensors/InputTypeRow';
import { ScaledInput } from '../sensors/ScaledInput';
import { StateField } from '../sensors/StateField';
import { TemperatureInput } from '../sensors/TemperatureInput';

const universalBlock = 1893;
const contactWithNames = 3001;

/** One input of a measuring block. Its settings depend on the type of the connected sensor. */
export default observer(function MeasuringBlock({ holder }: HolderProps) {
  const { record } = holder;
  const type = (record instanceof MeasuringBlockRecord && record.inputType) || 0;
  const isThermocouple = kindCodeOf(record) === universalBlock && type >= 2005 && type <= 2014;
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder}>
        <InputTypeRow holder={holder} />
      </General>
      {isThermocouple && <ColdJunction holder={holder} />}
      {type >= 1000 && type < 2000 && <ScaledInput holder={holder} />}
      {type >= 2000 && type < 3000 && <TemperatureInput holder={holder} />}
      {type >= 3000 && <DelaySection holder={holder} />}
      {type === contactWithNames && (
        <Section title={translate('Состояния')} look="card">
          <StateField holder={holder} at={0} colour="cnx" label={translate('First state')} />
          <StateField holder={holder} at={1} colour="brk" label={translate('Second state')} />
        </Section>
      )}
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <FirmwareSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
