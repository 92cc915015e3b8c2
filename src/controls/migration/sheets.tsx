import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { failureText } from '../../core/api/errorTexts';
import type { Migration } from '../../core/migration/migration';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { decide } from '../../ui/decide/decide';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { CheckRow } from '../../ui/rows/CheckRow';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { useTaskRunner } from '../../ui/useTaskRunner';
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

interface OfferProps {
  migration: Migration;
  onBegin: () => void;
  onDecline: () => void;
}

const OfferStep = observer(function OfferStep({ migration, onBegin, onDecline }: OfferProps) {
  const { kind, isOffered, isBusy } = migration;
  const [systems] = useState(migration.systems);
  const [chosenIds, setChosenIds] = useState(() => systems.map(({ id }) => id));
  const { error, run } = useTaskRunner(failureText, moveText(kind, 'title'));
  const isAllChosen = chosenIds.length === systems.length;
  return (
    <div className={styles.sheet}>
      <p className={styles.hint}>
        {moveText(kind, 'hint')} {systems.length > 1 && translate('migration.chooseHint')}
      </p>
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
      <div className={styles.answers}>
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
    </div>
  );
});

const DeclineStep = observer(function DeclineStep({ migration, onDone }: { migration: Migration; onDone: () => void }) {
  const { error, run } = useTaskRunner(failureText, moveText(migration.kind, 'title'));
  return (
    <div className={styles.sheet}>
      <p>{translate('sharingMigration.declineText')}</p>
      {error && <ErrorBox text={error} />}
      <Button
        kind="danger"
        label={translate('sharingMigration.declineConfirm')}
        isBusy={migration.isBusy}
        isDisabled={!migration.isOffered}
        onPress={() => void run(() => migration.decline(), onDone)}
        id="migration.decline.confirm"
      />
    </div>
  );
});
