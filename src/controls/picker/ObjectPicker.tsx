import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { matchesSearch } from '../../core/catalog/binding/facts';
import { hostedProgrammes } from '../../core/catalog/binding/hostedProgrammes';
import type { Json, JsonMap } from '../../core/json/json';
import { CandidateList, LightObjects, type ListKind } from '../../core/lists/objectLists';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { useHolder } from '../../ui/navigation/page';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { ObjectRows } from '../ObjectRows';
import styles from './picker.module.css';
import { PickList } from './PickList';
import { SystemsMenu } from './SystemsMenu';

interface ObjectPickerProps {
  kind: ListKind;
  /** Limits the choice, by parameters of the cloud's lists. */
  filters?: JsonMap;
  accepts?: (object: CloudObject) => boolean;
  chosen?: readonly CloudObject[];
  isMultiple?: boolean;
  /** Called before `onChoose`. If it fails, the choice stays. */
  save?: (objects: CloudObject[]) => Promise<void>;
  onChoose: (objects: CloudObject[]) => void;
}

/** Filters that need no answer from the cloud. */
const localFilters = ['types', 'system_ids', 'program_hosts'];

/** Reads a list, a number or a comma-separated text. */
const idsIn = (value: Json | undefined) =>
  (Array.isArray(value) ? value : String(value ?? '').split(',')).map(Number).filter((id) => id > 0);

/** The account's objects of a kind, to choose one or several. */
export const ObjectPicker = observer(function ObjectPicker(props: ObjectPickerProps) {
  const { kind, filters = {}, accepts = () => true, chosen = [], isMultiple, save, onChoose } = props;
  const { lists } = useHub();
  const isOffered = (object: CloudObject) =>
    // A filter by type means a controller's devices, not the controller itself.
    !('types' in filters && object.isSystem) &&
    !(filters.program_hosts && !hostedProgrammes(object.type).length) &&
    accepts(object);
  const list = useHolder(() => {
    const needsCloud = Object.keys(filters).some((name) => !localFilters.includes(name));
    const choice = { kind, types: idsIn(filters.types), systemIds: idsIn(filters.system_ids), accepts: isOffered };
    return needsCloud ? new CandidateList(lists.feeds, kind, filters) : new LightObjects(lists.feeds, choice);
  });
  const [markedObjects, setMarkedObjects] = useState(() => new Map(chosen.map((object) => [object.id, object])));
  const { isBusy: isSaving, error: failure, run } = useTaskRunner(commandFailureText);

  const submit = async (objects: CloudObject[]) => {
    const choose = () => onChoose(objects);
    if (save) await run(() => save(objects), choose);
    else choose();
  };
  const pressObject = (object: CloudObject) => {
    if (isSaving) return;
    if (!isMultiple) return void submit([object]);
    const next = new Map(markedObjects);
    if (!next.delete(object.id)) next.set(object.id, object);
    setMarkedObjects(next);
  };
  // Such a list filters by itself, also by the controllers that the user chooses.
  const lightList = list instanceof LightObjects ? list : undefined;
  return (
    <PickList
      list={list}
      onRetry={() => list.reload()}
      matches={matchesSearch}
      emptyText={translate('Nothing to choose')}
      emptyHint={lightList?.hasSystem === false ? translate('picker.noController') : undefined}
      isOffered={lightList ? undefined : isOffered}
      toolbar={lightList && <SystemsMenu list={lightList} />}
      footer={
        (isMultiple || failure || isSaving) && (
          <>
            {failure && (
              <p className={styles.error} role="alert">
                {failure}
              </p>
            )}
            {isSaving && !isMultiple && (
              <p className={styles.waiting} role="status">
                <Spinner label={translate('Loading')} />
              </p>
            )}
            {isMultiple && (
              <Button
                label={translate(failure ? 'Retry' : 'Save')}
                isBusy={isSaving}
                isDisabled={markedObjects.size === 0}
                onPress={() => void submit([...markedObjects.values()])}
                id="picker.save"
              />
            )}
          </>
        )
      }
    >
      {(found) => (
        <ObjectRows
          objects={found}
          systems={lightList && (() => lightList.systems)}
          isChosen={isMultiple ? (object) => markedObjects.has(object.id) : undefined}
          onPress={pressObject}
        />
      )}
    </PickList>
  );
});
