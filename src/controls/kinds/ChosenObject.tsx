import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { objectIcon, typeTitle } from '../../core/catalog/binding/facts';
import { objectStatus, objectStatusText } from '../../core/catalog/binding/status';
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
  /** By default the object's own name. */
  name?: string;
  /** The button that removes one of several objects. The state of a single object is below its name. */
  removeButton?: ReactNode;
}

/** An object that a setting refers to. */
export const ChosenObject = observer(function ChosenObject(props: ChosenObjectProps) {
  const { object, name = object?.name, removeButton } = props;
  const { theme } = useApp();
  if (!object) return <UnknownObject {...props} />;
  const state = (
    <span className={styles.hint} style={{ color: statusColour(objectStatus(object), 'page', theme.isDark) }}>
      {objectStatusText(object)}
    </span>
  );
  return (
    <Row
      leading={objectIcon(object)}
      title={name || typeTitle(object)}
      value={removeButton && state}
      description={!removeButton && state}
      trailing={removeButton}
    />
  );
});

/** The id of an object that a setting refers to, while the object is loading or if it is gone. */
export const UnknownObject = observer(function UnknownObject(props: Omit<ChosenObjectProps, 'object' | 'name'>) {
  const { id, owner, removeButton } = props;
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

interface RemoveButtonProps extends Pick<ChosenObjectProps, 'id' | 'object' | 'name'> {
  isEnabled: boolean;
  onRemove: () => void;
  /** Whether it shows a bin, as for an object that is gone, instead of a cross. */
  hasBin?: boolean;
  /** Prefix of the test id. */
  testId?: string;
}

/** Removes an object from a setting. */
export const RemoveButton = observer(function RemoveButton(props: RemoveButtonProps) {
  const { id, object, name = object?.name, isEnabled, onRemove, hasBin = !object, testId = 'objects.remove' } = props;
  return (
    <Pressable
      className={styles.remove!}
      aria-label={object ? translate('Remove {}', name ?? '') : translate('Remove the link to object {}', id)}
      isDisabled={!isEnabled}
      onPress={onRemove}
      data-testid={`${testId}.${id}`}
    >
      {hasBin ? <Icon name="assets/icons/delete.svg" size={20} /> : <Icon name="qelvo-icon-circle-xmark" size={22} />}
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
