import { observer } from 'mobx-react-lite';
import { Button as Pressable } from 'react-aria-components/Button';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import { Row } from '../../ui/rows/Row';
import { ObjectLine } from '../ObjectLine';
import styles from '../settings.module.css';

interface ChosenObjectProps {
  id: number;
  /** The object that the setting belongs to. */
  owner: CloudObject;
  object: CloudObject | undefined;
  isEnabled: boolean;
  onRemove: () => void;
  removeId?: string;
}

/** An object that a setting refers to, with a button to remove it. */
export const ChosenObject = observer(function ChosenObject(props: ChosenObjectProps) {
  const { id, owner, object, isEnabled, onRemove, removeId = 'objects.remove' } = props;
  const remove = (
    <Pressable
      className={styles.remove!}
      aria-label={object ? translate('Remove {}', object.name) : translate('Remove the link to object {}', id)}
      isDisabled={!isEnabled}
      onPress={onRemove}
      data-testid={`${removeId}.${id}`}
    >
      {object ? <Icon name="qelvo-icon-circle-xmark" size={22} /> : <Icon name="assets/icons/delete.svg" size={20} />}
    </Pressable>
  );
  if (object) return <ObjectLine object={object} trailing={remove} />;
  const isAbsent = owner.isAbsent(id);
  return (
    <Row
      title={isAbsent ? catalogText('app.objectMissing') : translate('Loading object')}
      description={isAbsent ? `${catalogText('app.objectMissingHint')} · ID ${id}` : `ID ${id}`}
      leading={
        <span className={isAbsent ? styles.absent : undefined}>
          <Icon name={isAbsent ? 'alert' : 'qci-cube'} size={22} />
        </span>
      }
      trailing={remove}
    />
  );
});
