import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Badge } from '../../ui/basics/Badge';
import { Icon } from '../../ui/icons/Icon';
import { lazy } from '../../ui/navigation/lazy';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import styles from './more.module.css';

const MigrationResultsPage = lazy(() => import('../migration/MigrationResultsPage'));

/** Opens the settings that changed in the migration from the old cabinet, if there are any. */
export const MigrationResultsRow = observer(function MigrationResultsRow() {
  const { hub, navigator } = useServices();
  const { cloudMigration: migration } = hub;
  if (!migration.count) return null;
  return (
    <Section look="card">
      <Row
        title={translate('ZE2 cloud migration results')}
        leading={
          <span className={styles.changed}>
            <Icon name="qci-warning-triangle" />
          </span>
        }
        trailing={<Badge count={migration.count} id="ze2-cloud.count" />}
        onPress={() => void navigator.push(MigrationResultsPage, { migration })}
        id="ze2-cloud.open"
      />
    </Section>
  );
});
