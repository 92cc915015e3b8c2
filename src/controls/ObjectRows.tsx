import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../core/objects/cloudObject';
import { Section } from '../ui/rows/Section';
import { ObjectLine } from './ObjectLine';
import { ObjectLines } from './ObjectLines';

interface ObjectRowsProps {
  objects: readonly CloudObject[];
  /** Where several objects can be chosen. */
  isChosen?: (object: CloudObject) => boolean;
  onPress?: (object: CloudObject) => void;
}

export const ObjectRows = observer(function ObjectRows({ objects, isChosen, onPress }: ObjectRowsProps) {
  return (
    <ObjectLines>
      <Section look="card">
        {objects.map((object) => (
          <ObjectLine key={object.id} object={object} isChosen={isChosen?.(object)} onPress={onPress} />
        ))}
      </Section>
    </ObjectLines>
  );
});
