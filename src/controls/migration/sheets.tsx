import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import { wholeSystems } from '../../core/lists/wholeSystems';
import type { Migration } from '../../core/migration/migration';
import { attempt } from '../../core/settings/storing';
import { readDateText } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { timeText } from '../../ui/dates/timeText';
import { decide } from '../../ui/decide/decide';
import { PageEnd } from '../../ui/lists/PageEnd';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useHolder } from '../../ui/navigation/page';
import { CheckRow } from '../../ui/rows/CheckRow';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { useWork } from '../../ui/useWork';
import styles from './migration.module.css';
import { moveText } from './moveText';

/** Lets the user move the data of chosen controllers from the old cabinet, or decline its shared access. */
export async function offerMove(navigator: AppNavigator, migration: Migration): Promise<void> {
  if (!migration.isOffered || migration.isBusy) return;
  await decide(navigator, async (ask) => {
    const answer = await ask<'begun' | 'decline'>({
      title: moveText(migration.kind, 'title'),
      content: (step) => (
        <OfferStep
          migration={migration}
          onBegin={() => step.answer('begun')}
          onDecline={() => step.answer('decline')}
        />
      ),
    });
    if (answer === 'begun') return;
    await ask<void>({
      title: translate('sharingMigration.declineTitle'),
      content: (step) => <DeclineStep migration={migration} onDone={() => step.answer()} />,
    });
  });
}

export async function showMoveErrors(navigator: AppNavigator, migration: Migration): Promise<void> {
  await decide(navigator, (ask) =>
    ask<void>({ title: moveText(migration.kind, 'errors'), content: () => <MoveErrors migration={migration} /> }),
  );
}

interface OfferProps {
  migration: Migration;
  onBegin: () => void;
  onDecline: () => void;
}

const OfferStep = observer(function Offer({ migration, onBegin, onDecline }: OfferProps) {
  const { kind, isOffered, isBusy } = migration;
  const [systems] = useState(migration.systems);
  const [chosenIds, setChosenIds] = useState(() => systems.map(({ id }) => id));
  const { error, run } = useWork(failureText, moveText(kind, 'title'));
  const isAllChosen = chosenIds.length === systems.length;
  return (
    <div className={styles.sheet}>
      <p className={styles.hint}>{moveText(kind, 'hint')}</p>
      <div className={styles.rows}>
        {systems.length > 1 && (
          <CheckRow
            title={translate('widgetMigration.selectAll')}
            isChecked={isAllChosen}
            isDisabled={isBusy}
            onChange={() => setChosenIds(isAllChosen ? [] : systems.map(({ id }) => id))}
            id="migration.all"
          />
        )}
        {systems.map(({ id, name, serial }) => (
          <CheckRow
            key={id}
            title={name}
            description={serial}
            isChecked={chosenIds.includes(id)}
            isDisabled={isBusy}
            onChange={(isOn) => setChosenIds(isOn ? [...chosenIds, id] : chosenIds.filter((other) => other !== id))}
            id={`migration.system.${id}`}
          />
        ))}
      </div>
      {error && <ErrorBox text={error} />}
      <Button
        label={translate('widgetMigration.start')}
        isBusy={isBusy}
        isDisabled={!chosenIds.length || !isOffered}
        onPress={() => void run(() => migration.begin(chosenIds), onBegin)}
        id="dashboard.migration.start"
      />
      {kind === 'sharing' && (
        <Button
          kind="plain"
          label={translate('sharingMigration.decline')}
          isDisabled={isBusy || !isOffered}
          onPress={onDecline}
          id="migration.decline"
        />
      )}
    </div>
  );
});

const DeclineStep = observer(function Refusal({ migration, onDone }: { migration: Migration; onDone: () => void }) {
  const { error, run } = useWork(failureText, moveText(migration.kind, 'title'));
  return (
    <div className={styles.sheet}>
      <p>{translate('sharingMigration.declineText')}</p>
      {error && <ErrorBox text={error} />}
      <Button
        kind="danger"
        label={translate('sharingMigration.declineConfirm')}
        isBusy={migration.isBusy}
        onPress={() => void run(() => migration.decline(), onDone)}
        id="migration.decline.confirm"
      />
    </div>
  );
});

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
  const [systems, setSystems] = useState<KnownSystems['systems']>(migration.systems);
  useEffect(() => {
    void attempt('Controllers not named: ', async () => setSystems(await wholeSystems(lists, systemsTimeout)));
  }, [lists]);
  const { items, isLoading, isLoaded, failure } = errors;
  return (
    <div className={styles.sheet}>
      <ul className={styles.errors}>
        {items.map((error, at) => {
          const { title, facts, message } = describeMoveError({ kind: migration.kind, systems }, error);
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
      <PageEnd list={errors} distance={240} retryId="migration.errors.retry" />
    </div>
  );
});

interface KnownSystems {
  systems: readonly { id: number; name: string }[];
}

export function describeMoveError({ kind, systems }: Pick<Migration, 'kind'> & KnownSystems, error: JsonMap) {
  const textAt = (...path: string[]) => {
    const value = readJsonPath(path, error, 'text') ?? readJsonPath(path, error, 'number');
    return value === undefined ? '' : String(value).trim();
  };
  const message = textAt('message');
  const join = (facts: string[]) => facts.filter(Boolean).join(' · ');
  if (kind === 'sharing') {
    const count = readJsonPath(['details', 'count'], error, 'number') ?? 0;
    return {
      title: message || translate('sharingMigration.unknownError'),
      facts: join([textAt('details', 'email'), count > 0 ? translate('sharingMigration.accessCount', count) : '']),
    };
  }
  const object = textAt('ze2_object_id');
  const system = textAt('system_id');
  const date = readDateText(textAt('created_at'));
  return {
    title:
      textAt('ze2_object_name') ||
      (object ? translate('widgetMigration.objectId', object) : translate('widgetMigration.systemError')),
    facts: join([
      textAt('details', 'project_name'),
      textAt('details', 'table_name'),
      system &&
        (systems.find(({ id }) => String(id) === system)?.name ?? translate('widgetMigration.systemId', system)),
      date ? timeText('moment', toDisplayTime(date)) : '',
    ]),
    message,
  };
}
