import { tellCameraRefusal } from '../../controls/addDevice/scanLabel';
import { translate } from '../../core/texts/translate';
import type { Services } from '../../ui/services';
import { confirmSignIn } from './confirmSignIn';
import { QrApproval } from './qrApproval';

/** Opens the scanner at once, to sign in the device whose code it reads. */
export async function scanSignIn({ app, navigator }: Pick<Services, 'app' | 'navigator'>): Promise<void> {
  const { access, notices } = app;
  const { epoch } = access;
  let isCameraRefused = false;
  const approval = new QrApproval(
    app,
    () => confirmSignIn(navigator),
    () => {
      isCameraRefused = true;
      return tellCameraRefusal({ app, navigator });
    },
  );
  await approval.scan();
  const { isAllowed, error } = approval;
  if (access.epoch !== epoch) return;
  if (isAllowed) notices.show({ title: translate('Вход выполнен'), tone: 'success' });
  else if (error && !isCameraRefused) notices.show({ title: error, tone: 'error' });
}
