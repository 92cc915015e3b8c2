import { observer } from 'mobx-react-lite';
import type { OperationRecord } from '../../core/log/operationLog';
import { readableNumber } from '../../core/texts/readableNumber';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Chips } from '../../ui/choices/Chips';
import { SearchField } from '../../ui/fields/SearchField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { LongRows } from '../../ui/lists/LongRows';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { CopyText } from './CopyText';
import { Diagnostics } from './diagnostics';
import styles from './diagnostics.module.css';
import { preciseTime } from './preciseTime';
import RecordPage from './RecordPage';
import { eventText, exportRecords, scopes, summaryOf } from './records';

/** The log of requests, commands and event streams, for support. */
export default observer(function DiagnosticsPage() {
  const { operations } = useApp();
  const log = useHolder(() => new Diagnostics(operations));
  const { isPaused, records, totalBytes, dropped, shownRecords } = log;
  const pauseButton = (
    <Button
      kind="text"
      label={translate(isPaused ? 'diagnostics.resume' : 'diagnostics.pause')}
      onPress={() => log.setPaused(!isPaused)}
      id="diagnostics.pause"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Diagnostics')} action={pauseButton} />}>
      <div className={styles.page}>
        <p className={styles.note}>
          {translate('diagnostics.count', records.length, '1000', readableNumber((totalBytes / 1024).toFixed(2)))}
        </p>
        <div className={styles.buttons}>
          <CopyText
            label={translate('diagnostics.copyLog')}
            getText={() => exportRecords(shownRecords)}
            isDisabled={!shownRecords.length}
            id="diagnostics.copyLog"
          />
          <Button
            kind="plain"
            label={translate('diagnostics.clear')}
            isDisabled={!records.length}
            onPress={() => log.clear()}
            id="diagnostics.clear"
          />
        </div>
        <p className={styles.note}>{translate('diagnostics.privacy')}</p>
        <Filters log={log} />
        {isPaused && <p className={styles.note}>{translate('diagnostics.paused')}</p>}
        {dropped > 0 && <p className={styles.note}>{translate('diagnostics.dropped', dropped)}</p>}
        <Records log={log} />
      </div>
    </PageFrame>
  );
});

const Filters = observer(function Filters({ log }: { log: Diagnostics }) {
  const { search, scope, hasErrorsOnly } = log;
  return (
    <>
      <div className={styles.search}>
        <SearchField
          // Remounts the field when its text is replaced by `showRelated` or another account.
          key={`${log.session} ${log.relatedSearches}`}
          initialText={search}
          placeholder={translate('diagnostics.search')}
          onChange={(text) => log.searchFor(text)}
          id="diagnostics.search"
        />
      </div>
      <Chips
        chips={[
          {
            id: 'diagnostics.all',
            label: translate('diagnostics.all'),
            isSelected: !scope,
            onPress: () => log.setScope(undefined),
          },
          ...scopes.map((one) => ({
            id: `diagnostics.scope.${one}`,
            label: translate(`diagnostics.scope.${one}`),
            isSelected: scope === one,
            onPress: () => log.setScope(one),
          })),
          {
            id: 'diagnostics.errors',
            label: translate('diagnostics.errors'),
            isSelected: hasErrorsOnly,
            onPress: () => log.showErrorsOnly(!hasErrorsOnly),
          },
        ]}
      />
    </>
  );
});

const Records = observer(function Records({ log }: { log: Diagnostics }) {
  const navigator = useNavigator();
  const { shownRecords, records, session } = log;
  if (!shownRecords.length)
    return <p className={styles.note}>{translate(records.length ? 'diagnostics.noMatches' : 'diagnostics.empty')}</p>;
  const openRecord = async (record: OperationRecord) => {
    const operation = await navigator.push(RecordPage, { record, session });
    if (operation) log.showRelated(operation);
  };
  return (
    <Section look="card">
      <LongRows items={shownRecords.map((record) => ({ id: record.sequence, record }))}>
        {({ id, record }) => <RecordRow key={id} record={record} onOpen={openRecord} />}
      </LongRows>
    </Section>
  );
});

const signs = { http: 'assets/icons/site.svg', command: 'assets/icons/send.svg', sse: 'assets/icons/update.svg' };

interface RecordRowProps {
  record: OperationRecord;
  onOpen: (record: OperationRecord) => void;
}

const RecordRow = observer(function RecordRow({ record, onOpen }: RecordRowProps) {
  const { scope, level, time } = record;
  const icon = level === 'info' ? signs[scope] : 'qelvo-icon-triangle-exclamation';
  return (
    <Row
      leading={
        <span className={styles.sign} data-level={level}>
          <Icon name={icon} size={22} />
        </span>
      }
      title={
        <>
          <span className={styles.small}>
            {translate(`diagnostics.scope.${scope}`)} · {preciseTime(time)}
          </span>
          <br />
          <strong className={styles.event}>{eventText(record)}</strong>
        </>
      }
      below={<p className={styles.small}>{summaryOf(record)}</p>}
      onPress={() => void onOpen(record)}
    />
  );
});
