import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { clockText } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { ConnectionContext } from '../appContext';
import { Icon } from '../icons/Icon';
import styles from './OfflineNote.module.css';

/** Tells that the server can't be reached, so that what is on screen may be old. `isShown` when the page's own data is. */
export const OfflineNote = observer(function OfflineNote({ isShown }: { isShown: boolean }) {
  const { isLost, lastHeard } = useContext(ConnectionContext);
  if (!isShown && !isLost) return null;
  const time = isLost && lastHeard > 0 && clockText(toDisplayTime(new Date(lastHeard)));
  return (
    <p className={styles.note} role="status" data-testid="server.connection.offline">
      <Icon name="qelvo-icon-triangle-exclamation" size={14} />
      {translate('No server connection')}
      {time && ` · ${translate('offline.asOf', time)}`}
    </p>
  );
});
