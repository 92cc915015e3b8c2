import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isKind, kindCodeOf } from '../../../core/model/old/kinds';
import { DiscreteSensorRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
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

const [universalSensor, contact] = [416, 417];
/** The base types of a universal sensor, and of a contact that is open in its normal state. */
const [universalBase, normallyOpenBase] = [80, 84];

/** The titles of a sensor's normal state and of its alarm state. */
function stateTitles(record: ObjectRecord): readonly [normal: string, alarm: string] {
  if (isKind(record, 'powerSensor')) return ['power.on', 'power.off'];
  if (kindCodeOf(record) !== contact) return ['Normal state', 'Alarm state'];
  return baseTypeOf(record) === normallyOpenBase ? ['Разомкнут', 'Замкнут'] : ['Замкнут', 'Разомкнут'];
}

const baseTypeOf = (record: ObjectRecord) => (record instanceof DiscreteSensorRecord ? record.baseType : undefined);

/** A sensor with two states: a contact, or a detector of smoke, gas, movement, water … */
export default observer(function DiscreteSensor({ holder }: HolderProps) {
  const { record } = holder;
  const hasColours = [universalSensor, contact].includes(kindCodeOf(record) ?? 0);
  const [normal, alarm] = stateTitles(record);
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} firstRow={baseTypeOf(record) === universalBase && <SensorTypeRow holder={holder} />} />
      <DelaySection holder={holder} />
      <Section title={translate(normal)} look="card">
        <StateField holder={holder} index={1} colour={hasColours ? 'cnx' : undefined} />
      </Section>
      <Section title={translate(alarm)} look="card">
        <StateField holder={holder} index={0} colour={hasColours ? 'brk' : undefined} />
      </Section>
      <LoraMaster holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
