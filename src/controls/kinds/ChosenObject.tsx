import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { typeTitle } from '../../core/catalog/binding/facts';
import { objectStatus, objectStatusText } from '../../core/catalog/binding/status';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import type { Lockable } from '../../ui/rows/ConnectionScope';
import { Row } from '../../ui/rows/Row';
import styles from '../settings.module.css';
import { statusColour } from '../tones';

interface ChosenObjectProps {
  id: number;
  /** The object that the setting belongs to. */
  owner: CloudObject;
  object: CloudObject | undefined;
  /** The button that removes one of several objects. The state of a single object is below its name. */
  removeButton?: ReactNode;
}

/** An object that a setting refers to. */
export const ChosenObject = observer(function ChosenObject({ id, owner, object, removeButton }: ChosenObjectProps) {
  const { theme } = useApp();
  if (object) {
    const state = (
      <span className={styles.hint} style={{ color: statusColour(objectStatus(object), 'page', theme.isDark) }}>
        {objectStatusText(object)}
      </span>
    );
    return (
      <Row
        leading={catalogIfLoaded()?.iconOf(object.type) ?? 'qci-help'}
        title={object.name || typeTitle(object)}
        value={removeButton && state}
        description={!removeButton && state}
        trailing={removeButton}
      />
    );
  }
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
      trailing={removeButton}
    />
  );
});

interface RemoveButtonProps extends Pick<ChosenObjectProps, 'id' | 'object'> {
  isEnabled: boolean;
  onRemove: () => void;
  /** Prefix of the test id. */
  testId?: string;
}

/** Removes an object from a setting. */
export const RemoveButton = observer(function RemoveButton(props: RemoveButtonProps) {
  const { id, object, isEnabled, onRemove, testId = 'objects.remove' } = props;
  return (
    <Pressable
      className={styles.remove!}
      aria-label={object ? translate('Remove {}', object.name) : translate('Remove the link to object {}', id)}
      isDisabled={!isEnabled}
      onPress={onRemove}
      data-testid={`${testId}.${id}`}
    >
      {object ? <Icon name="qelvo-icon-circle-xmark" size={22} /> : <Icon name="assets/icons/delete.svg" size={20} />}
    </Pressable>
  );
});

interface ChooseRowProps extends Pick<Lockable, 'isDisabled' | 'whyNot'> {
  label: string;
  onPress: () => void;
  /** Beside the label. */
  removeButton?: ReactNode;
}

/** Lets the user choose objects for a setting. */
export const ChooseRow = ({ label, removeButton, ...row }: ChooseRowProps) => (
  <Row
    {...row}
    title=""
    value={
      <span className={styles.choose}>
        <Icon name="plus" size={18} />
        {label}
        <Icon name="down" size={14} />
      </span>
    }
    trailing={removeButton}
    hidesChevron
    id="objects.choose"
  />
);
