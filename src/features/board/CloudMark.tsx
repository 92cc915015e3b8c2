import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { translate } from '../../core/texts/translate';
import { ConnectionContext } from '../../ui/appContext';
import { StatusDot } from '../../ui/basics/StatusDot';
import { Icon } from '../../ui/icons/Icon';
import styles from './CloudMark.module.css';
import { useDashboard } from './useDashboard';

/** Shows whether the board is connected to the cloud. */
export default observer(function CloudMark() {
  const { board } = useDashboard();
  const connection = useContext(ConnectionContext);
  const isLost = board.isLost || connection.isLost;
  const label = translate(isLost ? 'No server connection' : 'Server connection');
  return (
    <span className={styles.mark} title={board.isLoaded ? label : undefined} data-testid="dashboard.cloud">
      <Icon name="assets/icons/cloudcon.svg" size={22} />
      {board.isLoaded && <StatusDot state={isLost ? 'offline' : 'online'} label={label} />}
    </span>
  );
});
