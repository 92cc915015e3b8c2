import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { askToRemove, mayRemove } from '../../controls/old/askToRemove';
import { ControllerRow } from '../../controls/old/ControllerRow';
import { RecordRow } from '../../controls/old/RecordRow';
import { showAccess } from '../../controls/old/showAccess';
import { visitRecord } from '../../controls/old/showRecord';
import { showFailure } from '../../controls/showFailure';
import { readJsonPath } from '../../core/json/read';
import { rowKey } from '../../core/lists/old/oldObjectList';
import { logLine } from '../../core/log/logLine';
import { DeviceRecord } from '../../core/model/old/records/devices';
import { ScriptReferenceRecord } from '../../core/model/old/records/programmes';
import { SystemRecord } from '../../core/model/old/records/systems';
import { findByLocalId } from '../../core/objects/old/findByLocalId';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { setFavoriteMark } from '../../core/objects/old/setFavoriteMark';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { type SwipeAction, SwipeRow } from '../../ui/lists/SwipeRow';
import { useIsShown } from '../../ui/navigation/page';
import { useServices } from '../../ui/services';
import { branchOf } from './branch';
import type { ListView } from './listView';
import styles from './oldLists.module.css';

interface ListedRecordProps {
  holder: ObjectHolder;
  siblings: readonly ObjectHolder[];
  /** The names of the controllers by their ids. */
  controllers: ListView['controllers'];
}

/** An object in a list of the old cabinet: a tap opens it, a swipe to either side shows further actions. */
export const ListedRecord = observer(function ListedRecord(props: ListedRecordProps) {
  const { holder, siblings, controllers } = props;
  const services = useServices();
  const { app, navigator } = services;
  const { record } = holder;
  const id = `object.${rowKey(record)}`;
  const { target, findTarget } = useRowTarget(holder);
  const isShown = useIsShown();
  // A reference that has an id of its own is shared and removed itself.
  const managedObject = holder.id < 0 ? target : holder;
  const isFavorite = readJsonPath(['lk', 'favorite'], target?.record.json, 'flag') ?? false;
  const run = (action: (object: ObjectHolder) => void, object = target) =>
    object ? action(object) : void findTarget().then(action, (failure) => showFailure(app.notices, failure));
  const startActions: SwipeAction[] = [
    {
      label: translate(isFavorite ? 'lists.fromWidgets' : 'lists.toWidgets'),
      icon: 'qci-favorite',
      colour: '#FFCC00',
      onPress: () => run(({ channels }) => void setFavoriteMark(app.oldCabinet, channels, !isFavorite)),
      id: `${id}.favorite`,
    },
    {
      label: translate('Access'),
      icon: 'assets/icons/users.svg',
      colour: '#569AD4',
      onPress: () => run((object) => isShown() && void showAccess(navigator, object.record), managedObject),
      id: `${id}.access`,
    },
  ];
  const actions: SwipeAction[] = [];
  if (managedObject && mayRemove(managedObject))
    actions.push({
      label: translate('Remove'),
      icon: 'qelvo-icon-trash-can',
      isDestructive: true,
      onPress: () => void askToRemove(services, managedObject),
      id: `${id}.remove`,
    });
  const open = () => void visitRecord(services, record);
  // Untracked, since an object's controller never changes.
  const branch = app.settings.current.deviceSortBySystem ? untracked(() => branchOf(holder, siblings)) : undefined;
  return (
    <SwipeRow
      startActions={startActions}
      actions={actions}
      isNarrow={record instanceof DeviceRecord}
      label={record.name}
    >
      <div className={styles.record} data-favorite={isFavorite || undefined}>
        {record instanceof SystemRecord ? (
          <ControllerRow record={record} onPress={open} />
        ) : (
          <RecordRow
            record={record}
            floor={holder.channels[1]?.record}
            branch={branch}
            controller={record instanceof DeviceRecord && !branch ? controllers.get(record.systemId) : undefined}
            onPress={open}
          />
        )}
      </div>
    </SwipeRow>
  );
});

/** The object that the row stands for; for a reference, the programme that it refers to, once it has been found. */
function useRowTarget(holder: ObjectHolder) {
  const { objects } = useHub();
  const reference = untracked(() => holder.record);
  const isReference = reference instanceof ScriptReferenceRecord;
  const [programme, setProgramme] = useState<ObjectHolder>();
  const findProgramme = useCallback(
    () => findByLocalId(objects, reference.systemId, isReference ? reference.targetLocalId : undefined),
    [objects, isReference, reference],
  );
  useEffect(() => {
    if (!isReference || programme) return;
    findProgramme().then(setProgramme, (failure: unknown) => logLine(`Programme of a reference not found: ${failure}`));
  }, [isReference, programme, findProgramme]);
  const findTarget = async () => {
    const found = await findProgramme();
    setProgramme(found);
    return found;
  };
  return { target: isReference ? programme : holder, findTarget };
}
