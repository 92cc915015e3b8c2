import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import { objectIcon, serialNumber } from '../../core/catalog/binding/facts';
import { systemOf } from '../../core/catalog/binding/information';
import { accountSystems, type AccountSystems } from '../../core/lists/filters';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { Icon } from '../../ui/icons/Icon';
import { BackButton } from '../../ui/navigation/BackButton';
import { useNavigator } from '../../ui/navigation/page';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { wordWidth } from '../../ui/theme/textWidth';
import { isReceived } from './isReceived';
import styles from './ObjectHeader.module.css';
import { ObjectSearchButton } from './ObjectSearchButton';
import { nameControlOf, renameObject } from './renameObject';
import { ShareButton } from './ShareButton';

interface ObjectHeaderProps {
  object?: CloudObject;
  /** The path to share. */
  path: string;
  isLost: boolean;
}

/** The title bar of an object's page, with the object's name and controller. */
export const ObjectHeader = observer(function ObjectHeader({ object, path, isLost }: ObjectHeaderProps) {
  const { lists } = useHub();
  // Load while the object does, so that the line with its controller is there from the start.
  const [systems] = useState(() => accountSystems(lists));
  return (
    <>
      <LargeTitle
        title={object?.name ?? ''}
        isLate
        leading={<BackButton />}
        trailing={
          <>
            {object && <ObjectSearchButton object={object} />}
            <ShareButton path={path} isWide />
          </>
        }
      >
        <OfflineNote isShown={isLost} />
      </LargeTitle>
      {object && (
        <div className={styles.identity}>
          <Icon name={objectIcon(object)} size={40} />
          <div className={styles.place}>
            <p
              className={styles.name}
              style={{ '--em': wordWidth(object.name, 700) }}
              data-long={object.name.length > 30 || undefined}
              aria-hidden
            >
              {object.name}
            </p>
            <Controller object={object} systems={systems} />
          </div>
          <RenameButton object={object} />
        </div>
      )}
    </>
  );
});

/** The line that tells which of the account's controllers an object belongs to. */
const Controller = observer(function Controller({ object, systems }: { object: CloudObject; systems: AccountSystems }) {
  const ownId = object.isSystem ? object.id : object.systemId;
  // The only controller of an account needs no name.
  const hasOtherSystems = systems.ids?.some((id) => id !== ownId);
  if (!hasOtherSystems) return null;
  const text = controllerText(object, systems);
  // Reserves the line while the controller loads.
  if (!text && !mayHaveController(object)) return null;
  return (
    <p className={styles.controller} data-testid="object.controller">
      {text || '\u00a0'}
    </p>
  );
});

/** An object's controller, with its serial number if it is another user's or its name isn't unique. */
function controllerText(object: CloudObject, systems: AccountSystems): string {
  const system = object.isSystem ? object : systemOf(object);
  if (!system) return '';
  const hasNumber = isReceived(object) || systems.hasNamesake(system);
  const numberText = hasNumber && serialNumber(system);
  return [system !== object && system.name, numberText && `SN ${numberText}`].filter(Boolean).join(' · ');
}

/** False for a controller, and once it is known that the user can't see the object's controller. */
function mayHaveController(object: CloudObject): boolean {
  const { isSystem, systemId, areSettingsLoaded } = object;
  if (isSystem) return false;
  return systemId === undefined ? !areSettingsLoaded : !object.isAbsent(systemId);
}

const RenameButton = observer(function RenameButton({ object }: { object: CloudObject }) {
  const navigator = useNavigator();
  const entry = nameControlOf(object);
  if (!entry) return null;
  const { isEnabled, isBusy } = bindControl(object, entry.control);
  return (
    <Button
      kind="round"
      icon="Pencil"
      label={catalogText('app.rename')}
      isDisabled={!isEnabled}
      isBusy={isBusy}
      onPress={() => void renameObject(navigator, object, entry)}
      className={styles.rename}
      id="object.rename"
    />
  );
});
