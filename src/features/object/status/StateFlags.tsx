import { observer } from 'mobx-react-lite';
import { moduleFaults } from '../../../core/catalog/binding/buderus/modules';
import { objectError } from '../../../core/catalog/binding/status';
import { currentCatalog } from '../../../core/catalog/catalog';
import { type ErrorFlag, errorFlags, manualModePath } from '../../../core/catalog/statuses';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { Icon } from '../../../ui/icons/Icon';
import styles from './StateFlags.module.css';

function isManual(object: CloudObject): boolean {
  const path = currentCatalog().view(object.type, manualModePath);
  const value = path && object.valueAt(path);
  return value === true || value === 1;
}

/** The active faults, unless the device reports an error code. */
function raisedFlags(object: CloudObject): readonly ErrorFlag[] {
  if (objectError(object).isActive) return [];
  const flags = currentCatalog().view(object.type, errorFlags);
  return [...flags.filter(({ path }) => object.valueAt(path) === true), ...moduleFaults(object)];
}

/** Labels for the manual mode and for each active fault of an object. */
export const StateFlags = observer(function StateFlags({ object }: { object: CloudObject }) {
  const isByHand = isManual(object);
  const flags = raisedFlags(object);
  if (!isByHand && !flags.length) return null;
  return (
    <ul className={styles.flags}>
      {isByHand && (
        <li className={styles.flag} data-testid="object.manualMode">
          <Icon name="qci-manual-control" size={17} />
          {catalogText('states.manualMode')}
        </li>
      )}
      {flags.map(({ path, caption }) => (
        <li key={path + caption} className={`${styles.flag} ${styles.fault}`} data-testid={`object.errorFlag.${path}`}>
          <Icon name="alert" size={17} />
          {caption}
        </li>
      ))}
    </ul>
  );
});
