import { translate } from '../../core/texts/translate';
import type { Services } from '../../ui/services';
import { QrApproval } from './qrApproval';

/** Opens the scanner at once, to sign in the device whose code it reads. */
export async function scanSignIn(services: Pick<Services, 'app' | 'navigator'>): Promise<void> {
  const { access, notices } = services.app;
  const { epoch } = access;
  const approval = new QrApproval(services);
  await approval.scan();
  const { isAllowed, error } = approval;
  if (access.epoch !== epoch) return;
  if (isAllowed) notices.show({ title: translate('Вход выполнен'), tone: 'success' });
  else if (error) notices.show({ title: error, tone: 'error' });
}
