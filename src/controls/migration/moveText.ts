import type { MigrationKind } from '../../core/migration/migration';
import { translate } from '../../core/texts/translate';

const prefixes: Readonly<Record<MigrationKind, string>> = {
  widgets: 'widgetMigration',
  projects: 'projectMigration',
  monitoring: 'monitoringMigration',
  sharing: 'sharingMigration',
};

/** Each kind of data has its own texts. */
export const moveText = (kind: MigrationKind, name: string) => translate(`${prefixes[kind]}.${name}`);
