import { observer } from 'mobx-react-lite';
import type { ListKind } from '../../core/lists/objectLists';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { useAdding } from './useAdding';

export const AddButton = observer(function AddButton({ kind }: { kind: ListKind }) {
  const isDevices = kind === 'devices';
  const adding = useAdding(isDevices ? 'device' : 'programme');
  const label = translate(isDevices ? 'Add device' : 'Add programme');
  return <Button kind="round" icon="plus" label={label} {...adding} id="lists.add" />;
});
