import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import { wholeSystems } from '../../core/lists/wholeSystems';
import type { Migration, MigrationKind } from '../../core/migration/migration';
import { attempt } from '../../core/settings/storing';
import { readDateText } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { timeText } from '../../ui/dates/timeText';
import { decide } from '../../ui/decide/decide';
import { PageEnd } from '../../ui/lists/PageEnd';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './migration.module.css';
import { moveText } from './moveText';

export async function showMoveErrors(navigator: AppNavigator, migration: Migration): Promise<void> {
  await decide(navigator, (ask) =>
    ask<void>({ title: moveText(migration.kind, 'errors'), content: () => <MoveErrors migration={migration} /> }),
  );
}

const pageSize = 100;
const systemsTimeout = 15_000;

class MoveErrorList extends PagedList<JsonMap> {
  constructor(private readonly migration: Migration) {
    super();
  }

  protected async fetch({ count }: PageStart): Promise<Page<JsonMap>> {
    const items = await this.migration.errors(count, pageSize);
    return { items, hasMore: items.length === pageSize };
  }
}

const MoveErrors = observer(function MoveErrors({ migration }: { migration: Migration }) {
  const { lists } = useHub();
  const errors = useHolder(() => new MoveErrorList(migration));
  useEffect(() => errors.renew(), [errors]);
  // Errors can concern controllers without any data left to move.
  const [systems, setSystems] = useState<readonly NamedSystem[]>(migration.systems);
  useEffect(() => {
    void attempt('Controllers not named: ', async () => setSystems(await wholeSystems(lists, systemsTimeout)));
  }, [lists]);
  const { items, isLoading, isLoaded, failure } = errors;
  return (
    <div className={styles.sheet}>
      {items.length > 0 && <p className={styles.hint}>{translate('migration.errorsHint')}</p>}
      <ul className={styles.errors}>
        {items.map((error, at) => {
          const { title, facts, message } = describeMoveError(migration.kind, error, systems);
          return (
            <li key={at}>
              <p className={styles.name}>{title}</p>
              {facts && <p className={styles.hint}>{facts}</p>}
              {message && <p>{message}</p>}
            </li>
          );
        })}
      </ul>
      <ProgressLine isBusy={isLoading} />
      {isLoaded && !failure && !items.length && <p>{translate('widgetMigration.noErrors')}</p>}
      <PageEnd list={errors} distance={240} retryLabel={translate('Retry')} retryId="migration.errors.retry" />
    </div>
  );
});

interface NamedSystem {
  id: number;
  name: string;
}

interface ErrorDescription {
  title: string;
  facts: string;
  message?: string;
}

export const describeMoveError = (kind: MigrationKind, error: JsonMap, systems: readonly NamedSystem[]) =>
  kind === 'sharing' ? describeSharingError(error) : describeObjectError(error, systems);

function describeSharingError(error: JsonMap): ErrorDescription {
  const count = readJsonPath(['details', 'count'], error, 'number') ?? 0;
  return {
    title: textAt(error, 'message') || translate('sharingMigration.unknownError'),
    facts: joinFacts(textAt(error, 'details', 'email'), count > 0 && translate('sharingMigration.accessCount', count)),
  };
}

function describeObjectError(error: JsonMap, systems: readonly NamedSystem[]): ErrorDescription {
  const objectId = textAt(error, 'ze2_object_id');
  const systemId = textAt(error, 'system_id');
  const systemName = systems.find(({ id }) => String(id) === systemId)?.name;
  const date = readDateText(textAt(error, 'created_at'));
  return {
    title:
      textAt(error, 'ze2_object_name') ||
      (objectId ? translate('widgetMigration.objectId', objectId) : translate('widgetMigration.systemError')),
    facts: joinFacts(
      textAt(error, 'details', 'project_name'),
      textAt(error, 'details', 'table_name'),
      systemId && (systemName ?? translate('widgetMigration.systemId', systemId)),
      date && timeText('moment', toDisplayTime(date)),
    ),
    message: textAt(error, 'message'),
  };
}

const joinFacts = (...facts: (string | false | undefined)[]) => facts.filter(Boolean).join(' · ');

/** A text or number of the error, as a text. */
function textAt(error: JsonMap, ...path: string[]): string {
  const value = readJsonPath(path, error, 'text') ?? readJsonPath(path, error, 'number');
  return value === undefined ? '' : String(value).trim();
}
