import { observer } from 'mobx-react-lite';
import { bindControl } from '../../core/catalog/binding/controlBinding';
import { currentCatalog } from '../../core/catalog/catalog';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { LargeTitle } from '../../ui/frames/LargeTitle';
import { Icon } from '../../ui/icons/Icon';
import { BackButton } from '../../ui/navigation/BackButton';
import { useNavigator, usePageTitle } from '../../ui/navigation/page';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { wordWidth } from '../../ui/theme/textWidth';
import styles from './ObjectHeader.module.css';
import { ObjectSearchButton } from './ObjectSearchButton';
import { nameControlOf, renameObject } from './renameObject';
import { ShareButton } from './ShareButton';

interface ObjectHeaderProps {
  object?: CloudObject;
  /** What "share" links to. */
  path: string;
  isLost: boolean;
}

/** The bar of an object's page, and below it what the object is. */
export const ObjectHeader = observer(function ObjectHeader({ object, path, isLost }: ObjectHeaderProps) {
  usePageTitle(object?.name);
  return (
    <>
      <LargeTitle
        title={object?.name ?? ''}
        isLate
        leading={<BackButton />}
        trailing={
          <>
            {object && <ObjectSearchButton object={object} />}
            <ShareButton path={path} />
          </>
        }
      >
        <OfflineNote isShown={isLost} />
      </LargeTitle>
      {object && (
        <div className={styles.identity}>
          <Icon name={currentCatalog().iconOf(object.type) ?? 'qci-cube'} size={40} />
          <div className={styles.place}>
            <p
              className={styles.name}
              style={{ '--em': wordWidth(object.name, 700) }}
              data-long={object.name.length > 30 || undefined}
              aria-hidden
            >
              {object.name}
            </p>
          </div>
          <RenameButton object={object} />
        </div>
      )}
    </>
  );
});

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
      id="object.rename"
    />
  );
});
