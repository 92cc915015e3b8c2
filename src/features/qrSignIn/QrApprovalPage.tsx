import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { BackButton } from '../../ui/navigation/BackButton';
import { useBack, useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useFailureNotice } from '../../ui/useFailureNotice';
import { QrApproval } from './qrApproval';
import styles from './qrSignIn.module.css';

/** Signs in another device to this account, by the QR code that it shows. */
export default observer(function QrApprovalPage({ close }: { close: () => void }) {
  const app = useApp();
  const navigator = useNavigator();
  const approval = useHolder(() => new QrApproval({ app, navigator }));
  const { isBusy, isAllowed, error } = approval;
  useFailureNotice(
    () => approval.isBusy,
    () => approval.error,
  );
  useBack(() => {
    if (!approval.isBusy) close();
  });

  const back = <BackButton isDisabled={isBusy} onPress={close} />;
  return (
    <PageFrame bar={<TitleBar title={translate('Sign in on another device')} leading={back} />}>
      <div className={`${styles.page} ${styles.approval}`}>
        <Icon name="assets/icons/qr.svg" size={80} />
        <p>{translate('Open QR sign-in on your other device, then scan its code here.')}</p>
        <div className={styles.status} role="status" data-failed={!!error || undefined}>
          {isAllowed ? translate('Sign-in allowed. Continue on your other device.') : error}
        </div>
        <Button
          label={translate('Scan QR code')}
          isBusy={isBusy}
          id="account.qr.scan"
          onPress={() => void approval.scan()}
        />
      </div>
    </PageFrame>
  );
});
