import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { whyLocked } from '../../core/catalog/binding/locks';
import { sendSettings, notifyUnsent } from '../../core/catalog/binding/write';
import { translate } from '../../core/texts/translate';
import type { Position } from '../../ui/fields/position';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { PlaceField } from '../map/PlaceField';
import type { KindProps } from './kind';

const viewPermission = 1;

/** A controller's location. Both coordinates are sent at once. */
export default observer(function PlaceSetting({
  object,
  control,
  title,
  isDisabled,
  whyNot,
}: KindProps<'geolocation'>) {
  const { latitudePath, longitudePath, command } = control;
  const [latitude, longitude] = [latitudePath, longitudePath].map((path) => object.valueAt(path));
  const isViewer = object.valueAt('access.permission') === viewPermission;
  const lockReason =
    whyLocked(object, latitudePath) ??
    whyLocked(object, longitudePath) ??
    (isViewer ? translate('refusal.viewOnly') : undefined);
  const bound: Bound<Position> = {
    value: typeof latitude === 'number' && typeof longitude === 'number' ? { latitude, longitude } : undefined,
    isBusy: object.isPathPending(latitudePath) || object.isPathPending(longitudePath),
    hasFailed: object.hasPathFailed(latitudePath),
    isEnabled: object.isControllable && !isDisabled && !lockReason,
    whyNot: whyNot ?? lockReason,
    set(place) {
      const values = { [latitudePath]: place.latitude, [longitudePath]: place.longitude };
      notifyUnsent(object, sendSettings(object, command, values, values));
    },
  };
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
      <PlaceField look="row" label={title} bound={bound} />
    </CommandOutline>
  );
});
