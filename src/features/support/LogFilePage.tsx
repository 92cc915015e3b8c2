import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Loading } from '../../core/loading';
import { errorFileText } from '../../core/log/errorFileText';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { sendLog } from './sendLog';
import styles from './support.module.css';

/** The error log of all runs, as support receives it. */
export default observer(function LogFilePage() {
  const services = useServices();
  const { errors } = services.app;
  const text = useHolder(() => new Loading(() => errorFileText(errors)));
  useEffect(() => void text.load(), [text]);
  const send = buildSettings.support?.mail && (
    <Button kind="text" label={translate('Send')} onPress={() => void sendLog(services)} id="log.send" />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Send log file')} action={send} />}>
      <ProgressLine isBusy={text.state === 'loading'} />
      <pre className={styles.file}>{text.value?.replace(/\r\n?/g, '\n') ?? translate('File reading...')}</pre>
    </PageFrame>
  );
});
