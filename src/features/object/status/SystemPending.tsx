import { observer } from 'mobx-react-lite';
import { needsUpdate } from '../../../core/catalog/binding/status';
import { updating } from '../../../core/model/systemStatus';
import { isFirstController } from '../../../core/model/typeCode';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { Spinner } from '../../../ui/basics/Spinner';
import { Icon } from '../../../ui/icons/Icon';
import styles from './SystemPending.module.css';
import { UpdateCard } from './UpdateCard';

/**
 * Says that a controller can't be used yet, because it is being updated or is of the first model. Later models that
 * need an update have an `UpdateCard` instead.
 */
export const SystemPending = observer(function SystemPending({ object }: { object: CloudObject }) {
  const isFirst = isFirstController(object.type);
  const isUpdating = object.isSystem && object.valueAt('state.status') === updating;
  const isUpdateNeeded = needsUpdate(object);
  const isPending = isFirst || (isUpdating && !isUpdateNeeded);
  if (!isPending) return null;
  const descriptionKey = isUpdateNeeded ? 'app.systemPendingUpdateDescription' : 'app.systemPendingDescription';
  return (
    <section className={styles.card} data-testid="system.pending">
      <div className={styles.note}>
        {isUpdating ? <Spinner /> : <Icon name="qelvo-icon-clock-rotate-left" size={24} />}
        <div>
          <h2>{catalogText('app.systemPending')}</h2>
          <p>{catalogText(descriptionKey)}</p>
        </div>
      </div>
      {isFirst && <UpdateCard object={object} isEmbedded />}
    </section>
  );
});
