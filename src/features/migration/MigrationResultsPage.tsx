import { observer } from 'mobx-react-lite';
import { Button as Pressable } from 'react-aria-components/Button';
import { showObject } from '../../controls/showObject';
import type { CloudMigration } from '../../core/migration/cloudMigration';
import type { SettingFate, SettingReport, SystemReport } from '../../core/migration/migrationReports';
import { deviceKind, programmeKind, typeCode } from '../../core/model/typeCode';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Hint } from '../../ui/choices/Hint';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './migration.module.css';
import { settingName } from './settingNames';

const icons: Readonly<Record<SettingFate, string>> = {
  failed: 'qelvo-icon-circle-xmark',
  defaults: 'qelvo-icon-circle-exclamation',
  rounded: 'qelvo-icon-circle-info',
  preserved: 'qelvo-icon-circle-check',
};

/** The settings that changed in the migration from the old cabinet, by controller and object. */
export default observer(function MigrationResultsPage({ migration }: { migration: CloudMigration }) {
  const reports = migration.reports.filter(({ settings }) => settings.length);
  return (
    <PageFrame bar={<TitleBar title={translate('Move from ZE2')} />}>
      {reports.length ? (
        <div className={styles.page}>
          <p>{translate('ze2Cloud.title')}</p>
          {reports.map((report) => (
            <Report key={report.systemId} report={report} />
          ))}
          <HidePanel migration={migration} />
        </div>
      ) : (
        <p className={styles.hidden}>{translate('Migration messages hidden')}</p>
      )}
    </PageFrame>
  );
});

const Report = observer(function Report({ report }: { report: SystemReport }) {
  const { systemId, systemType, name, settings } = report;
  return (
    <section className={styles.system}>
      <h2>
        <ObjectName id={systemId} type={systemType} name={name} testId={`system.${systemId}`} />
      </h2>
      {settings.map((setting) => (
        <Setting key={setting.id} setting={setting} />
      ))}
    </section>
  );
});

const Setting = observer(function Setting({ setting }: { setting: SettingReport }) {
  const { id, fate, objectId, objectType, name, path } = setting;
  return (
    <article className={styles.setting}>
      <h3>
        <ObjectName id={objectId} type={objectType} name={name} testId={`object.${objectId}.${id}`} />
      </h3>
      <p className={styles.field}>{settingName(path)}</p>
      <div className={styles.fate} data-fate={fate}>
        <Icon name={icons[fate]} size={18} />
        <span>{translate(`ze2Cloud.short.${fate}`)}</span>
        <Hint text={translate(`ze2Cloud.long.${fate}`)} id={`ze2-cloud.hint.${id}`} />
      </div>
    </article>
  );
});

interface ObjectNameProps {
  id?: number;
  type?: number;
  name: string;
  testId: string;
}

/** The name of an object. Opens the object, if the cloud has sent its id. */
function ObjectName({ id, type, name, testId }: ObjectNameProps) {
  const navigator = useNavigator();
  if (id === undefined || type === undefined || !name) return name || '—';
  const kind = typeCode(type).kind === programmeKind ? programmeKind : deviceKind;
  return (
    <Pressable
      className={styles.name!}
      onPress={() => void showObject(navigator, { id, kind })}
      data-testid={`ze2-cloud.${testId}`}
    >
      {name}
    </Pressable>
  );
}

const HidePanel = observer(function HidePanel({ migration }: { migration: CloudMigration }) {
  return (
    <footer className={styles.panel}>
      {migration.hasHidingFailed && (
        <p className={styles.error} role="alert">
          {translate('ze2Cloud.hideFailed')}
        </p>
      )}
      <p className={styles.field}>{translate('Hiding messages does not change object settings.')}</p>
      <Button
        label={translate('ze2Cloud.hide')}
        isBusy={migration.isHiding}
        onPress={() => void migration.hide()}
        id="ze2-cloud.hide"
      />
    </footer>
  );
});
