import { compareShallow } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { askToDeleteSelected } from '../../controls/askToDelete';
import { powerControl, PowerSwitch } from '../../controls/PowerSwitch';
import { shareObjects } from '../../controls/sharing/shareObjects';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import { Marks } from '../../core/objects/marks';
import { translate } from '../../core/texts/translate';
import { StaleAnswer } from '../../core/turns';
import { useHub } from '../../ui/appContext';
import type { MenuEntry } from '../../ui/choices/PopupMenu';
import { SelectionBar } from '../../ui/lists/SelectionBar';
import { useServices } from '../../ui/services';
import type { AccountList } from './accountList';

/** The actions on the selected objects of a list. */
export default observer(function ObjectBar({ list }: { list: AccountList }) {
  const services = useServices();
  const { app, hub, navigator } = services;
  const { selection } = list;
  const { items, isBusy } = selection;
  const areAllMarked = (mark: 'favorite' | 'hidden', objects: readonly CloudObject[]) =>
    objects.length > 0 && objects.every((object) => object.valueAt(mark) === true);

  const toggle = (mark: 'favorite' | 'hidden') =>
    selection.run(async (objects) => {
      await new Marks(app.newCabinet).set(objects, mark, !areAllMarked(mark, objects));
      list.dropMismatches(objects);
    }, failureText);
  const share = async () => {
    const isShared = await shareObjects(navigator, hub, items);
    // The user may have left the sheet before the answer, and selected others meanwhile.
    if (isShared && compareShallow(idsOf(items), idsOf(selection.items))) selection.leave();
  };
  const remove = async () => {
    if (await askToDeleteSelected(services, items)) selection.leave();
  };

  const areHidden = areAllMarked('hidden', items);
  const [firstObject, secondObject] = items;
  const menuEntries: MenuEntry[] = [
    { id: 'lists.batch.all', label: translate('lists.selectLoaded'), onPress: () => selection.toggleAll() },
  ];
  if (firstObject && !isBusy)
    menuEntries.push(
      { id: 'lists.batch.share', label: translate('AccessGrant'), onPress: () => void share() },
      { id: 'lists.batch.delete', label: translate('Delete'), isDestructive: true, onPress: () => void remove() },
    );
  return (
    <SelectionBar
      selection={selection}
      actions={[
        {
          id: 'lists.batch.favorite',
          label: translate('Favorites'),
          icon: 'qci-favorite',
          onPress: () => void toggle('favorite'),
        },
        {
          id: 'lists.batch.hidden',
          label: translate(areHidden ? 'lists.show' : 'lists.hide'),
          icon: areHidden ? 'qci-eye-open' : 'qci-eye-closed',
          onPress: () => void toggle('hidden'),
        },
      ]}
      menuEntries={menuEntries}
    >
      {firstObject && !secondObject && powerControl(firstObject) && <Power key={firstObject.id} object={firstObject} />}
    </SelectionBar>
  );
});

const idsOf = (objects: readonly CloudObject[]) => objects.map(({ id }) => id);

const failureText = (failure: unknown) =>
  failure instanceof StaleAnswer ? translate('Connection changed') : commandFailureText(failure);

/**
 * The power switch of a single selected object. It has a copy of its own, which hears the result of a command even if the
 * user has ended the selection.
 */
function Power({ object }: { object: CloudObject }) {
  const { objects } = useHub();
  const [copy] = useState(() => objects.copyObject(object));
  useEffect(() => {
    objects.openObject(copy, { settings: false });
    return () => objects.closeObject(copy);
  }, [objects, copy]);
  return <PowerSwitch object={copy} size={36} />;
}
