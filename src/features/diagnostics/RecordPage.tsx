import { observer } from 'mobx-react-lite';
import type { OperationRecord } from '../../core/log/operationLog';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { CopyText } from './CopyText';
import styles from './diagnostics.module.css';
import { preciseMoment } from './preciseTime';
import { codeText, eventText, exportRecords, hasResult, resultText } from './records';

interface RecordPageProps {
  record: OperationRecord;
  /** The log session of the record. */
  session: number;
  /** Called with an operation id to show all records of it. */
  close: (operationId?: string) => void;
}

/** One log record with all its details. */
export default observer(function RecordPage({ record, session, close }: RecordPageProps) {
  const { operations } = useApp();
  // `session` isn't observable itself, but `totalBytes` changes with it.
  void operations.totalBytes;
  const isOver = operations.session !== session;
  return (
    <PageFrame bar={<TitleBar title={translate('diagnostics.details')} />}>
      {isOver ? (
        <p className={styles.note}>{translate('diagnostics.sessionChanged')}</p>
      ) : (
        <Details record={record} onRelated={close} />
      )}
    </PageFrame>
  );
});

const Details = observer(function Details(props: { record: OperationRecord; onRelated: (id: string) => void }) {
  const { record, onRelated } = props;
  const { scope, details } = record;
  const { operation_id: operationId, request_id: requestId } = details;
  return (
    <div className={styles.page}>
      <header className={styles.head}>
        <h2>{eventText(record)}</h2>
        <p>{preciseMoment(record.time)}</p>
      </header>
      {typeof operationId === 'string' && (
        <Button
          kind="plain"
          label={translate('diagnostics.related')}
          onPress={() => onRelated(operationId)}
          id="diagnostics.related"
        />
      )}
      {scope !== 'command' && requestId === undefined && (
        <p className={styles.note}>{translate('diagnostics.requestIdUnavailable')}</p>
      )}
      {hasResult(record) && <p className={styles.note}>{resultText(record)}</p>}
      <Section look="card">
        {Object.entries(details).map(([key, value]) => {
          const isCode = key === 'code';
          return (
            <Row
              key={key}
              title={translate(`diagnostics.field.${key}`)}
              value={isCode ? `${codeText(value)} (${value})` : String(value)}
              trailing={
                <CopyText
                  kind="pill"
                  label={translate('diagnostics.copy')}
                  getText={() => (isCode ? codeText(value) : String(value))}
                />
              }
            />
          );
        })}
      </Section>
      <CopyText label={translate('diagnostics.copyRecord')} getText={() => exportRecords([record])} />
    </div>
  );
});
