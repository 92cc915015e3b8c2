import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { Icon } from '../../ui/icons/Icon';
import styles from './SyncingNote.module.css';

/** Explains why nothing can be changed while an object's controller synchronises with the cloud. */
export const SyncingNote = observer(function SyncingNote({ object }: { object: CloudObject }) {
  if (!object.isSystemSyncing) return null;
  return (
    <p className={styles.note} role="status">
      <Icon name="qelvo-icon-rotate" size={20} />
      {catalogText('app.systemSyncing')}
    </p>
  );
});
