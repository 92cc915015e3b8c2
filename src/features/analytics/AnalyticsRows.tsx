import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { CheckBox } from '../../ui/basics/CheckBox';
import { PageEnd } from '../../ui/lists/PageEnd';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useServices } from '../../ui/services';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './analytics.module.css';
import type { AnalyticsList, ListEntry } from './analyticsList';
import { confirmDeletion } from './confirmDeletion';
import { exportReports } from './exportReports';
import { ProgressAndErrors } from './ProgressAndErrors';
import { dateText, reportTitle } from './report';

interface AnalyticsRowsProps {
  list: AnalyticsList;
  onOpen: (id: number) => void;
  /** Called by the button of the empty state. */
  onCreate?: () => void;
}

/** A list of templates or reports, with actions for the ticked ones. */
export const AnalyticsRows = observer(function AnalyticsRows({ list, onOpen, onCreate }: AnalyticsRowsProps) {
  const { pages, work, entries, ticked, isOfReports } = list;
  const { items, isLoaded, hasMore, failure, isMoreMissing } = pages;
  const isEmpty = isLoaded && !items.length && !failure;
  return (
    <div className={styles.rows}>
      <ProgressAndErrors source={pages} work={work} />
      {ticked.length > 0 && <TickedBar list={list} />}
      {!isLoaded && !failure && <Skeleton kind="cards" />}
      {isEmpty && (
        <EmptyState
          icon={isOfReports ? 'qci-templates' : 'qci-analytics'}
          title={catalogText(isOfReports ? 'controllers.analyticsTemplate.noReports' : 'app.analyticsEmpty')}
          hint={isOfReports ? undefined : catalogText('app.analyticsEmptyHint')}
          action={
            onCreate && {
              label: catalogText('app.analyticsAdd'),
              onPress: onCreate,
              isBusy: work.isRunning,
              id: 'analytics.create.empty',
            }
          }
        />
      )}
      {items.length > 0 && (
        <>
          <div className={styles.all}>
            <CheckBox
              isChecked={ticked.length === entries.length}
              isDisabled={!list.canBegin}
              onChange={(isTicked) =>
                list.tick(
                  entries.map(({ id }) => id),
                  isTicked,
                )
              }
              id="analytics.all"
            >
              {catalogText('app.selectAllItems')}
            </CheckBox>
          </div>
          <div className={styles.cards}>
            {entries.map((entry) => (
              <Section key={entry.id} look="card">
                <EntryRow list={list} entry={entry} onPress={() => onOpen(entry.id)} />
              </Section>
            ))}
          </div>
        </>
      )}
      {/* `ProgressAndErrors` shows a failed refresh, and `PageEnd` a failed next page. */}
      {hasMore && (!failure || isMoreMissing) && (
        <PageEnd list={pages} distance={240}>
          <Button
            kind="text"
            label={translate('Load more')}
            onPress={() => void pages.loadMore()}
            id="analytics.more"
          />
        </PageEnd>
      )}
    </div>
  );
});

interface EntryRowProps {
  list: AnalyticsList;
  entry: ListEntry;
  onPress: () => void;
}

const EntryRow = observer(function EntryRow({ list, entry, onPress }: EntryRowProps) {
  const { work, ticked, isOfReports } = list;
  const { id, name, objectCount, created } = entry;
  const labelId = `analytics-${id}`;
  const details = isOfReports
    ? `${name}\n${catalogText('controllers.analyticsTemplate.reportCreatedAt')}: ${dateText(created, true)}`
    : `${catalogText('controllers.analytics.objectsCount')}: ${objectCount}`;
  return (
    <Row
      title={<span id={labelId}>{isOfReports ? reportTitle(entry) : name}</span>}
      below={<span className={styles.note}>{details}</span>}
      leading={
        <div className={styles.tick}>
          <CheckBox
            labelledBy={labelId}
            isChecked={ticked.includes(id)}
            isDisabled={!list.canBegin}
            onChange={(isTicked) => list.tick([id], isTicked)}
            id={`analytics.tick.${id}`}
          />
        </div>
      }
      isDisabled={work.isRunning}
      onPress={onPress}
      id={`analytics.open.${id}`}
    />
  );
});

/** The actions for the ticked rows. */
const TickedBar = observer(function TickedBar({ list }: { list: AnalyticsList }) {
  const services = useServices();
  const { work, ticked, isOfReports } = list;
  const questionKey = isOfReports ? 'app.analyticsDeleteReports' : 'app.analyticsDelete';
  const remove = async () => {
    const { navigator } = services;
    if (await confirmDeletion(navigator, catalogText(`${questionKey}Title`), catalogText(`${questionKey}Confirm`)))
      await list.delete(ticked);
  };
  return (
    <div className={styles.ticked}>
      <p>{`${catalogText('controllers.objects.selected')}: ${ticked.length}`}</p>
      {isOfReports && (
        <Button
          kind="pill"
          label={catalogText('controllers.analyticsTemplate.export')}
          isDisabled={!list.canBegin}
          onPress={() => void exportReports(services, work, ticked)}
          id="analytics.export"
        />
      )}
      <Button
        kind="pill"
        label={catalogText('global.delete')}
        isDestructive
        isDisabled={!list.canBegin}
        onPress={() => void remove()}
        id="analytics.delete"
      />
      <Button
        kind="pill"
        label={catalogText('global.cancel')}
        isDisabled={work.isRunning}
        onPress={() => list.tick(ticked, false)}
        id="analytics.cancel"
      />
    </div>
  );
});
