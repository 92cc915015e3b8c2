import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { isKind, kindCodeOf } from '../../../core/model/kinds';
import { DiscreteSensorRecord } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LoraMaster } from '../parts/LoraMaster';
import { ObjectHead } from '../parts/ObjectHead';
import { DelaySection } from '../sensors/DelaySection';
import { SensorTypeRow } from '../sensors/SensorTypeRow';
import { StateField } from '../sensors/StateField';

const contact = 417;
const anyContact = 80;
const normallyOpen = 84;

/** The titles of a sensor's normal state and of its alarm state. */
function statesOf(record: ObjectRecord): readonly [normal: string, alarm: string] {
  if (isKind(record, 'powerSensor')) return ['power.on', 'power.off'];
  if (kindCodeOf(record) !== contact) return ['Normal state', 'Alarm state'];
  return baseOf(record) === normallyOpen ? ['Разомкнут', 'Замкнут'] : ['Замкнут', 'Разомкнут'];
}

const baseOf = (record: ObjectRecord) => (record instanceof DiscreteSensorRecord ? record.baseType : undefined);

/** A sensor with two states: a contact, or a detector of smoke, gas, movement, water … */
export default observer(function DiscreteSensor({ holder }: HolderProps) {
  const { record } = holder;
  const hasColours = [416, contact].includes(kindCodeOf(record) ?? 0);
  const [normal, alarm] = statesOf(record);
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} first={baseOf(record) === anyContact && <SensorTypeRow holder={holder} />} />
      <DelaySection holder={holder} />
      <Section title={translate(normal)} look="card">
        <StateField holder={holder} at={1} colour={hasColours ? 'cnx' : undefined} />
      </Section>
      <Section title={translate(alarm)} look="card">
        <StateField holder={holder} at={0} colour={hasColours ? 'brk' : undefined} />
      </Section>
      <LoraMaster holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
