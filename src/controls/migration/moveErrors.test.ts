import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../core/json/json';
import type { MigrationKind } from '../../core/migration/migration';
import { setTexts } from '../../core/texts/translate';
import { describeMoveError } from './moveErrors';

beforeAll(() =>
  setTexts('en', {
    'widgetMigration.objectId': 'Object {}',
    'widgetMigration.systemError': 'System',
    'widgetMigration.systemId': 'System {}',
    'sharingMigration.unknownError': 'Unknown',
    'sharingMigration.accessCount': '{} times',
  }),
);

const details = { project_name: 'Cellar', table_name: 'T', email: ' v@home.test ', count: 0 };

test.each<[MigrationKind, JsonMap, string, string]>([
  ['projects', { ze2_object_name: ' Pump ', ze2_object_id: 5, system_id: 1, details }, 'Pump', 'Cellar · T · House'],
  ['widgets', { ze2_object_id: 5, system_id: 2, created_at: 'soon' }, 'Object 5', 'System 2'],
  ['monitoring', { details: 'x' }, 'System', ''],
  ['sharing', { message: ' ', details }, 'Unknown', 'v@home.test'],
  ['sharing', { message: 'Refused', details: { count: 2 } }, 'Refused', '2 times'],
])('moving %s: the error %j has the title "%s"', (kind, error, title, facts) => {
  const systems = [{ id: 1, name: 'House', serial: '' }];
  expect(describeMoveError(kind, error, systems)).toMatchObject({ title, facts });
});
