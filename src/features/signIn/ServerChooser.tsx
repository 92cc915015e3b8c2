import { observer } from 'mobx-react-lite';
import { newCabinetAddress, newCabinetList, oldCabinetAddress, oldCabinetList } from '../../core/api/servers';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Segments } from '../../ui/choices/Segments';
import { Wheel } from '../../ui/dates/Wheel';
import styles from './ServerChooser.module.css';

/** For developers: selects the cabinet and the server that the forms use. */
export default observer(function ServerChooser() {
  const { access, settings, session } = useApp();
  const { cabinet, address } = access;
  const servers = cabinet === 'new' ? newCabinetList(settings.current) : oldCabinetList();
  const chooseCabinet = (chosenCabinet: 'old' | 'new') => {
    const { cloudServerUrl, serverUrl } = settings.current;
    const server =
      chosenCabinet === 'new' ? newCabinetAddress({ cloudServerUrl, serverUrl }) : oldCabinetAddress({ serverUrl });
    void session.useServer(chosenCabinet, server);
  };
  return (
    <div className={styles.chooser}>
      <Segments
        label={translate('Cabinet')}
        options={[
          { value: 'old_lk', label: 'Old LK' },
          { value: 'new_lk', label: 'New LK' },
        ]}
        value={`${cabinet}_lk`}
        onChange={(value) => chooseCabinet(value === 'old_lk' ? 'old' : 'new')}
        id="login.dev"
      />
      <Wheel
        key={cabinet}
        label={translate('Server')}
        texts={servers.map((server) => new URL(server).host)}
        index={servers.indexOf(address)}
        onTurn={(index) => void session.useServer(cabinet, servers[index]!)}
        id="login.dev.server"
      />
    </div>
  );
});
