import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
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
  object: CloudObject | undefined;
  isEnabled: boolean;
  onRemove: () => void;
}

/** An object that a setting names, with a button that takes it out. */
export const ChosenObject = observer(function ChosenObject({ id, object, isEnabled, onRemove }: ChosenObjectProps) {
  const remove = (
    <Pressable
      className={styles.remove!}
      aria-label={translate('Remove {}', object?.name ?? `ID ${id}`)}
      isDisabled={!isEnabled}
      onPress={onRemove}
      data-testid={`objects.remove.${id}`}
    >
      <Icon name="qelvo-icon-circle-xmark" size={22} />
    </Pressable>
  );
  return object ? <ObjectLine object={object} trailing={remove} /> : <UnknownObject id={id} remove={remove} />;
});

/** Objects come after the settings that name them. */
const patience = 5000;

function UnknownObject({ id, remove }: { id: number; remove: React.ReactNode }) {
  const [isMissing, setMissing] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setMissing(true), patience);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Row
      title={isMissing ? catalogText('app.objectMissing') : translate('Loading object')}
      description={isMissing ? `${catalogText('app.objectMissingHint')} · ID ${id}` : `ID ${id}`}
      leading={isMissing ? 'alert' : 'qci-cube'}
      trailing={remove}
    />
  );
}
