import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Loading } from '../../core/loading';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { TitleBar } from '../../ui/frames/TitleBar';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { fetchManual } from './manual';
import styles from './manual.module.css';

const Waiting = () => (
  <div className={styles.waiting}>
    <Spinner />
    {translate('Please wait...')}
  </div>
);
const PdfPages = lazy(() => import('./PdfPages'), Waiting);

/** Shows the user manual, or opens it in another app. */
export default observer(function ManualPage() {
  const { access, platform, notices } = useApp();
  const manual = useHolder(() => new Loading(() => fetchManual(platform)));
  useEffect(() => void manual.load(), [manual]);
  const { value: file, state, error } = manual;
  const openFile = async () => {
    if (!file) return;
    const isOpened = await platform.openFile(file).catch(() => false);
    if (!isOpened) notices.show({ title: translate('manual.notOpened'), tone: 'error' });
  };
  const action = (
    <Button kind="text" label={translate('Save and Open')} onPress={() => void openFile()} id="manual.open" />
  );
  return (
    <PageFrame isWide bar={<TitleBar title={translate('User manual')} action={action} />}>
      {file ? (
        <PdfPages file={file} />
      ) : state === 'failed' ? (
        <EmptyState
          icon="alert"
          title={translate('manual.failed')}
          hint={access.failureText(error)}
          onRetry={() => void manual.load()}
          retryId="manual.retry"
        />
      ) : (
        <Waiting />
      )}
    </PageFrame>
  );
});
