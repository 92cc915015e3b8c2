import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { JsonMap } from '../../core/json/json';
import type { ListKind } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { useHolder } from '../../ui/navigation/page';
import { ObjectRows } from '../ObjectRows';
import { PickList } from './PickList';
import styles from './picker.module.css';

interface ObjectPickerProps {
  kind: ListKind;
  /** Which objects the cloud offers. */
  filters?: JsonMap;
  accepts?: (object: CloudObject) => boolean;
  chosen?: readonly CloudObject[];
  isMultiple?: boolean;
  /** Runs before the answer; after a failure the choice stays. */
  save?: (objects: CloudObject[]) => Promise<void>;
  onChoose: (objects: CloudObject[]) => void;
}

/** The account's objects of a kind, to choose one or several. */
export const ObjectPicker = observer(function ObjectPicker(props: ObjectPickerProps) {
  const { kind, filters = {}, accepts = () => true, chosen = [], isMultiple, save, onChoose } = props;
  const { lists } = useHub();
  const { list } = useHolder(() => {
    const list = lists.candidates(kind, filters);
    return { list, open: () => void list.refresh(), close: () => list.close() };
  });
  const [marked, setMarked] = useState(() => new Map(chosen.map((object) => [object.id, object])));
  const [state, setState] = useState<'choosing' | 'saving' | 'failed'>('choosing');

  const answer = async (objects: CloudObject[]) => {
    if (state === 'saving') return;
    setState('saving');
    try {
      await save?.(objects);
    } catch {
      return setState('failed');
    }
    setState('choosing');
    onChoose(objects);
  };
  const press = (object: CloudObject) => {
    if (!isMultiple) return void answer([object]);
    const next = new Map(marked);
    if (!next.delete(object.id)) next.set(object.id, object);
    setMarked(next);
  };
  return (
    <PickList
      list={list}
      onRetry={() => list.reload()}
      textOf={({ name }) => name}
      emptyText={translate('Nothing to choose')}
      footer={
        isMultiple && (
          <>
            {state === 'failed' && <p className={styles.error}>{translate('Error')}</p>}
            <Button
              label={translate(state === 'failed' ? 'Retry' : 'Save')}
              isBusy={state === 'saving'}
              isDisabled={marked.size === 0}
              onPress={() => void answer([...marked.values()])}
              id="picker.save"
            />
          </>
        )
      }
    >
      {(found) => (
        <ObjectRows
          objects={found.filter(accepts)}
          isChosen={isMultiple ? (object) => marked.has(object.id) : undefined}
          onPress={press}
        />
      )}
    </PickList>
  );
});
