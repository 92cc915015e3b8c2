import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { isKind, kindCodeOf } from '../../../core/model/kinds';
import { DiscreteSensorRecord } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import type { ColourKey } from '../../../core/model/stateColours';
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

interface State {
  title: string;
  /** The place of its name. */
  at: 0 | 1;
  colour: ColourKey;
}

const on: State = { title: 'power.on', at: 0, colour: 'cnx' };
const off: State = { title: 'power.off', at: 1, colour: 'brk' };
const closed: State = { title: 'Замкнут', at: 0, colour: 'cnx' };
const open: State = { title: 'Разомкнут', at: 1, colour: 'brk' };
const normal: State = { title: 'Normal state', at: 1, colour: 'cnx' };
const alarm: State = { title: 'Alarm state', at: 0, colour: 'brk' };

const contact = 417;
const anyContact = 80;
const normallyOpen = 84;

/** The state that is in order, then the other. */
function statesOf(record: ObjectRecord): readonly State[] {
  if (isKind(record, 'powerSensor')) return [on, off];
  if (kindCodeOf(record) !== contact) return [normal, alarm];
  return baseOf(record) === normallyOpen ? [open, closed] : [closed, open];
}

const baseOf = (record: ObjectRecord) => (record instanceof DiscreteSensorRecord ? record.baseType : undefined);

/** A sensor that knows two states: a contact, or one of smoke, gas, movement, water … */
export default observer(function DiscreteSensor({ holder }: HolderProps) {
  const { record } = holder;
  const hasColours = [416, contact].includes(kindCodeOf(record) ?? 0);
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} first={baseOf(record) === anyContact && <SensorTypeRow holder={holder} />} />
      <DelaySection holder={holder} />
      {statesOf(record).map(({ title, at, colour }) => (
        <Section key={at} title={translate(title)} look="card">
          <StateField holder={holder} at={at} colour={hasColours ? colour : undefined} />
        </Section>
      ))}
      <LoraMaster holder={holder} />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
