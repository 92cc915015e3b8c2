import { pickRecord } from '../../controls/old/pickRecord';
import { pickSystem } from '../../controls/old/pickSystem';
import type { JsonMap } from '../../core/json/json';
import { holderOf } from '../../core/objects/old/objectHolder';
import { setFavoriteMark } from '../../core/objects/old/setFavoriteMark';
import { translate } from '../../core/texts/translate';
import { showActions } from '../../ui/dialogs/showActions';
import type { Services } from '../../ui/services';
import type { Favourites } from './favourites';

/** The kinds that can be added, with the cloud's list of each. */
const favouriteKinds = {
  systems: {
    list: 'list_objects_for_add_to_favorites',
    params: { local_id_object_group: 0, local_id_object_type: 0 },
    title: 'Select systems',
  },
  devices: {
    list: 'list_objects_for_add_to_favorites',
    params: { local_id_object_type: 2 },
    title: 'Select devices',
  },
  programmes: {
    list: 'list_programs_for_add_to_favorite',
    params: { local_id_object_group: 10, local_id_object_type: 0 },
    title: 'Select programm',
  },
} as const;

/** Lets the user add objects to the board. Asks for the controller first if there are several. */
export async function addFavourites({ app, hub, navigator }: Services, favourites: Favourites): Promise<void> {
  const kind = await showActions(navigator, {
    title: translate('Add to favorites'),
    actions: [
      { id: 'systems', label: translate('Systems') },
      { id: 'devices', label: translate('Devices') },
      { id: 'programmes', label: translate('Programms') },
    ],
    cancelLabel: translate('Cancel'),
  });
  if (!kind) return;
  const { list, params, title } = favouriteKinds[kind as keyof typeof favouriteKinds];
  const { count } = favourites.systemsPager.summary;
  const addObjects = async (moreParams: JsonMap = {}): Promise<undefined> => {
    const addedObjects = await pickRecord(navigator, {
      list,
      params: { ...params, ...moreParams },
      title: translate(title),
      emptyHint: count === 0 ? translate('picker.noController') : undefined,
      isMultiple: true,
      save: (records) =>
        setFavoriteMark(
          app.oldCabinet,
          records.map((record) => holderOf(hub.objects, record)),
          true,
        ),
    });
    if (!addedObjects) return;
    await favourites.reload();
    favourites.highlight(addedObjects.map(({ id }) => id));
  };
  const needsSystem = kind !== 'systems' && count !== 1;
  // The list of controllers stays open, so that the user can add objects of another one.
  if (needsSystem) await pickSystem(navigator, ({ systemId, id }) => addObjects({ id_system: systemId ?? id }));
  else await addObjects();
}
