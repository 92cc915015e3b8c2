import { observer } from 'mobx-react-lite';
import { runCommand } from '../../../controls/runCommand';
import { objectError } from '../../../core/catalog/binding/status';
import { resetBoilerErrorCommand } from '../../../core/model/commandCodes';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Icon } from '../../../ui/icons/Icon';
import styles from './ErrorCard.module.css';

const reset = { command: resetBoilerErrorCommand, key: 'dashboard.error.reset' };

/** The error that a boiler reports, with a button to reset it. */
export const ErrorCard = observer(function ErrorCard({ object }: { object: CloudObject }) {
  const { notices } = useApp();
  const { isActive, code, description } = objectError(object);
  if (!isActive) return null;
  const label = translate('Boiler error reset');
  return (
    <div className={styles.error} role="alert">
      <h2 className={styles.title}>
        {translate('Boiler error title')} {code}
      </h2>
      {description && <p>{description}</p>}
      <p className={styles.warning}>
        <Icon name="qelvo-icon-triangle-exclamation" size={18} />
        {translate('Boiler error reset warning')}
      </p>
      <Button
        kind="pill"
        label={label}
        isBusy={object.isPathPending(reset.key)}
        onPress={() => void runCommand(object, notices, reset.command, reset.key, label)}
        id="object.error.reset"
      />
    </div>
  );
});
