import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { askToRemove, mayRemove } from '../../controls/askToRemove';
import { ControllerRow } from '../../controls/ControllerRow';
import { RecordRow } from '../../controls/RecordRow';
import { showAccess } from '../../controls/showAccess';
import { DeviceRecord } from '../../core/model/records/devices';
import { SystemRecord } from '../../core/model/records/systems';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { translate } from '../../core/texts/translate';
import { type SwipeAction, SwipeRow } from '../../ui/lists/SwipeRow';
import { useServices } from '../../ui/services';
import { visitRecord } from '../visit';
import { branchOf } from './branch';
import styles from './oldLists.module.css';

interface ListedRecordProps {
  holder: ObjectHolder;
  /** All rows of the list that it stands in. */
  siblings: readonly ObjectHolder[];
}

/** An object in a list of the old cabinet: a tap opens it, a swipe shows what else can be done with it. */
export const ListedRecord = observer(function ListedRecord({ holder, siblings }: ListedRecordProps) {
  const services = useServices();
  const { app, hub, navigator } = services;
  const { record } = holder;
  const id = `object.${holder.id}`;
  const isFavorite = holder.valueAt('lk.favorite') === 1;
  const actions: SwipeAction[] = [
    {
      label: translate(isFavorite ? 'lists.fromWidgets' : 'lists.toWidgets'),
      icon: 'qci-favorite',
      onPress: () => void hub.marks.setFavoriteMark([holder], !isFavorite),
      id: `${id}.favorite`,
    },
    {
      label: translate('Access'),
      icon: 'assets/icons/users.svg',
      onPress: () => void showAccess(navigator, record),
      id: `${id}.access`,
    },
  ];
  if (mayRemove(holder))
    actions.push({
      label: translate('Remove'),
      icon: 'qelvo-icon-trash-can',
      isDestructive: true,
      onPress: () => void askToRemove(services, holder),
      id: `${id}.remove`,
    });
  const open = () => void visitRecord(services, record);
  // Where an object belongs never changes, so that no row has to follow the others.
  const branch = app.settings.current.deviceSortBySystem ? untracked(() => branchOf(holder, siblings)) : undefined;
  return (
    <SwipeRow actions={actions}>
      <div className={styles.record} data-favorite={isFavorite || undefined}>
        {record instanceof SystemRecord ? (
          <ControllerRow record={record} onPress={open} />
        ) : (
          <RecordRow
            record={record}
            floor={holder.channels[1]?.record}
            branch={branch}
            hasLongName={record instanceof DeviceRecord && !branch}
            onPress={open}
          />
        )}
      </div>
    </SwipeRow>
  );
});
