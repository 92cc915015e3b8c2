import { observer } from 'mobx-react-lite';
import { ObjectLine } from '../../controls/ObjectLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { Selection } from '../../ui/lists/selection';

interface ListedLineProps extends Omit<Parameters<typeof ObjectLine>[0], 'isChosen' | 'onHeld'> {
  selection: Selection<CloudObject>;
}

/** The line of an object in a list. Held for a moment it begins a choice of several, in which a tap ticks. */
export const ListedLine = observer(function ListedLine({ selection, fold, onPress, ...line }: ListedLineProps) {
  if (!selection.isOn)
    return <ObjectLine {...line} fold={fold} onPress={onPress} onHeld={(object) => selection.begin(object)} />;
  // The icon ticks too; the button at the end still folds.
  return <ObjectLine {...line} isChosen={selection.has(line.object)} onPress={(object) => selection.toggle(object)} />;
});
