import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { ErrorRecord } from '../../core/log/errorLog';
import { maskSecrets } from '../../core/log/mask';
import { toDisplayTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { timeText } from '../../ui/dates/timeText';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { EmptyState } from '../../ui/states/EmptyState';
import LogFilePage from './LogFilePage';
import styles from './support.module.css';

/** The errors since the app started. A tap shows the stack trace of one. */
export default observer(function ErrorLogPage() {
  const { errors } = useApp();
  const navigator = useNavigator();
  const openFile = (
    <Button kind="text" label={translate('File')} onPress={() => void navigator.push(LogFilePage, {})} id="log.file" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Log')} action={openFile} />}>
      {errors.list.length ? (
        <Section look="card">
          {errors.list.map((record, at) => (
            <ErrorRow key={at} record={record} />
          ))}
        </Section>
      ) : (
        <EmptyState icon="check" title={translate('log.empty')} />
      )}
    </PageFrame>
  );
});

function ErrorRow({ record: { time, error } }: { record: ErrorRecord }) {
  const [isOpen, setOpen] = useState(false);
  const stack = error instanceof Error ? (error.stack ?? '') : '';
  return (
    <Row
      title={maskSecrets(String(error))}
      below={
        isOpen && (
          <div className={styles.stack}>
            <time>{timeText('moment', toDisplayTime(time))}</time>
            <pre>{maskSecrets(stack)}</pre>
          </div>
        )
      }
      hidesChevron
      onPress={() => setOpen(!isOpen)}
    />
  );
}
