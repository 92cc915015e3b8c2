import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../core/objects/cloudObject';
import { LongRows } from '../ui/lists/LongRows';
import { Section } from '../ui/rows/Section';
import { ObjectLine, UnrenderedLines } from './ObjectLine';
import { ObjectLines } from './ObjectLines';

interface ObjectRowsProps {
  objects: readonly CloudObject[];
  systems?: () => readonly CloudObject[];
  /** Whether an object's check box is ticked; if missing, there are no check boxes. */
  isChosen?: (object: CloudObject) => boolean;
  onPress?: (object: CloudObject) => void;
}

export const ObjectRows = observer(function ObjectRows({ objects, systems, isChosen, onPress }: ObjectRowsProps) {
  return (
    <ObjectLines systems={systems}>
      <Section look="card">
        <UnrenderedLines objects={objects} />
        <LongRows items={objects} dropsFar>
          {(object) => <ObjectLine key={object.id} object={object} isChosen={isChosen?.(object)} onPress={onPress} />}
        </LongRows>
      </Section>
    </ObjectLines>
  );
});
