import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { failureText } from '../../core/api/errorTexts';
import { QrSignInWait } from '../../core/auth/qrSignIn';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { QrCode } from '../../ui/basics/QrCode';
import { Spinner } from '../../ui/basics/Spinner';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './qrSignIn.module.css';

interface QrSignInPageProps {
  server: string;
  close: (token?: string) => void;
}

/** Shows a QR code that a signed-in device scans to sign this one in. Closes with the token. */
export default observer(function QrSignInPage({ server, close }: QrSignInPageProps) {
  const { newCabinet, openTokenStream } = useApp();
  const wait = useHolder(() => new QrSignInWait(server, newCabinet, openTokenStream));
  const { phase, token } = wait;
  useEffect(() => {
    if (phase === 'received') close(token);
  }, [phase, token, close]);

  return (
    <PageFrame bar={<TitleBar title={translate('Sign in with QR code')} />}>
      <div className={styles.page}>
        <p>{translate('On a device where you are signed in, open Settings and scan this code.')}</p>
        <div className={styles.code}>
          <Code wait={wait} />
        </div>
        <p className={styles.status} role="status" data-failed={phase === 'failed' || undefined}>
          {statusText(wait)}
        </p>
        {(phase === 'failed' || phase === 'expired') && (
          <Button label={translate('New QR code')} id="login.qr.refresh" onPress={() => void wait.open()} />
        )}
      </div>
    </PageFrame>
  );
});

const Code = observer(function Code({ wait: { phase, key } }: { wait: QrSignInWait }) {
  if (phase === 'waiting') return <QrCode text={key} label={translate('QR code for signing in')} id="login.qr.code" />;
  if (phase === 'loading') return <Spinner />;
  return <Icon name={phase === 'received' ? 'qelvo-icon-circle-check' : 'assets/icons/qr.svg'} size={80} />;
});

function statusText({ phase, failure }: QrSignInWait): string | undefined {
  switch (phase) {
    case 'loading':
      return undefined;
    case 'waiting':
      return translate('Waiting for confirmation on your other device…');
    case 'received':
      return translate('Sign-in confirmed.');
    case 'expired':
      return translate('QR code expired. Request a new code.');
    case 'failed':
      return failureText(failure);
  }
}
