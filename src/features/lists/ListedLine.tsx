import { observer } from 'mobx-react-lite';
import { ObjectLine } from '../../controls/ObjectLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { Selection } from '../../ui/lists/selection';

interface ListedLineProps extends Omit<Parameters<typeof ObjectLine>[0], 'isChosen' | 'onHeld'> {
  selection: Selection<CloudObject>;
}

/** An object's row in a list. A long press starts a selection. */
export const ListedLine = observer(function ListedLine({ selection, fold, onPress, ...line }: ListedLineProps) {
  if (!selection.isOn)
    return <ObjectLine {...line} fold={fold} onPress={onPress} onHeld={(object) => selection.begin(object)} />;
  // Without `fold`, a tap on the icon selects too; the last button still folds.
  return <ObjectLine {...line} isChosen={selection.has(line.object)} onPress={(object) => selection.toggle(object)} />;
});
