import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import styles from './OfflineNote.module.css';

/** Tells that the server can't be reached, so that what is on screen may be old. */
export const OfflineNote = observer(function OfflineNote({ isShown }: { isShown: boolean }) {
  return (
    isShown && (
      <p className={styles.note} role="status" data-testid="server.connection.offline">
        <Icon name="qelvo-icon-triangle-exclamation" size={14} />
        {translate('No server connection')}
      </p>
    )
  );
});
