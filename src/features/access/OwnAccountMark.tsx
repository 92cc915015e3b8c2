import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import styles from './access.module.css';

/** Marks a technician who is the user. */
export function OwnAccountMark() {
  return (
    <span className={styles.own} data-testid="access.technician.own-account">
      <Icon name="qci-profile" size={16} />
      {translate('Technicians own account')}
    </span>
  );
}
