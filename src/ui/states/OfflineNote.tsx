import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { ConnectionContext } from '../appContext';
import { timeText } from '../dates/timeText';
import { Icon } from '../icons/Icon';
import { useNow } from '../useNow';
import styles from './OfflineNote.module.css';

/** Says that the server can't be reached, so that values may be old. `isShown`: the page's own data is old. */
export const OfflineNote = observer(function OfflineNote({ isShown }: { isShown: boolean }) {
  const { isLost, lastHeard } = useContext(ConnectionContext);
  if (!isShown && !isLost) return null;
  return (
    <p className={styles.note} role="status" data-testid="server.connection.offline">
      <Icon name="qelvo-icon-triangle-exclamation" size={14} />
      {translate('No server connection')}
      {isLost && lastHeard > 0 && <AsOf moment={lastHeard} />}
    </p>
  );
});

/** " · as of 14:05", with the date if it was another day. */
const AsOf = observer(function AsOf({ moment }: { moment: number }) {
  const heardTime = toDisplayTime(new Date(moment));
  const isToday = timeText('date', heardTime) === timeText('date', toDisplayTime(useNow()));
  return ` · ${translate('offline.asOf', timeText(isToday ? 'time' : 'moment', heardTime))}`;
});
