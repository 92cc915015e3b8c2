import { observer } from 'mobx-react-lite';
import { objectIcon } from '../../core/catalog/binding/facts';
import { objectStatus } from '../../core/catalog/binding/status';
import { isBatteryLow } from '../../core/lists/health';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { Icon } from '../../ui/icons/Icon';
import { Row } from '../../ui/rows/Row';
import styles from './attention.module.css';

interface AttentionRowProps {
  object: CloudObject;
  name: string;
  isHidden: boolean;
  /** Whether a tap hides or shows the object. */
  isChoosing: boolean;
  onPress: (object: CloudObject) => unknown;
}

export const AttentionRow = observer(function AttentionRow(props: AttentionRowProps) {
  const { object, name, isHidden, isChoosing, onPress } = props;
  const { label } = objectStatus(object);
  return (
    <div className={styles.row} data-hidden={isHidden || undefined}>
      <Row
        title={name}
        description={isBatteryLow(object) ? `${label} · ${catalogText('app.healthBattery')}` : label}
        leading={objectIcon(object)}
        trailing={isChoosing && <Icon name={isHidden ? 'qci-eye-closed' : 'qci-eye-open'} size={18} />}
        isSelected={isChoosing ? !isHidden : undefined}
        hidesChevron={isChoosing}
        onPress={() => onPress(object)}
        id={`attention.object.${object.id}`}
      />
    </div>
  );
});
