/*
 * Shows the devices that the object's data lists at the path which the catalog gives for this tab.
 */
import { observer } from 'mobx-react-lite';
import { currentCatalog } from '../../../core/catalog/catalog';
import { dataTabs } from '../../../core/catalog/pageTabs';
import { catalogText } from '../../../core/texts/catalogTexts';
import type { TabProps } from '../contents';
import { devicesIn } from './devices/connectedDevices';
import { DeviceCard } from './devices/DeviceCard';

/** The devices listed in the object's data, at a path from the catalog. */
export default observer(function Linked({ object, tab }: TabProps) {
  // If the catalog has no tab with this id, the defaults apply and an empty card shows a dash.
  const { path = '', empty } =
    currentCatalog()
      .view(object.type, dataTabs)
      .find(({ id }) => id === tab.id) ?? {};
  // Only the devices are used; their details are blanked below.
  const devices = devicesIn(object, object.valueAt(path));
  return (
    <DeviceCard
      devices={devices.map(({ device }) => ({ device, details: '' }))}
      emptyText={empty ? catalogText(empty) : '—'}
    />
  );
});
