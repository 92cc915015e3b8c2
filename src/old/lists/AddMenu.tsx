import { observer } from 'mobx-react-lite';
import { showFailure } from '../../controls/showFailure';
import { translate } from '../../core/texts/translate';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import { lazy } from '../../ui/navigation/lazy';
import { useServices } from '../../ui/services';

const SerialNumberPage = lazy(() => import('../devices/adding/SerialNumberPage'));
const HomeNetworkPage = lazy(() => import('../../features/wifiSetup/old/HomeNetworkPage'));

/** Adds controllers and their devices to the account. */
export const AddMenu = observer(function AddMenu() {
  const services = useServices();
  const { app, navigator } = services;
  const addDevice = async () => {
    try {
      const { addToSystem } = await import('../devices/adding/addToSystem');
      await addToSystem(services);
    } catch (failure) {
      showFailure(app.notices, failure);
    }
  };
  const system = {
    id: 'add.system',
    label: translate('Add system'),
    icon: 'qci-system',
    onPress: () => void navigator.push(SerialNumberPage, {}),
  };
  const device = {
    id: 'add.device',
    label: translate('Add device'),
    icon: 'qci-equipment',
    onPress: () => void addDevice(),
  };
  const wifi = {
    id: 'add.wifi',
    label: translate('Wi-Fi'),
    icon: 'qelvo-icon-wifi',
    onPress: () => void navigator.push(HomeNetworkPage, {}),
  };
  const label = translate('Add');
  return (
    <PopupMenu
      button={{ kind: 'round', icon: 'plus', label, id: 'lists.add' }}
      label={label}
      groups={[[system, device, ...(app.platform.wifi ? [wifi] : [])]]}
    />
  );
});
