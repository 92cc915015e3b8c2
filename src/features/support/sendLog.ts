import { appVersion } from '../../core/appVersion';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { Services } from '../../ui/services';
import { serialNumbers } from './controllers';

/** Opens the e-mail to support after a confirmation. */
export async function confirmAndSendLog(services: Services): Promise<void> {
  const { navigator, app } = services;
  const choice = await showAlert(navigator, {
    title: translate('Sending log file'),
    text: translate('sendLog.question'),
    warning: app.access.cabinet === 'old' ? translate('sendLog.advice') : undefined,
    actions: [
      { id: 'close', label: translate('Close'), isDefault: true },
      { id: 'send', label: translate('Send') },
    ],
  });
  if (choice === 'send') await sendLog(services);
}

/** Opens an e-mail to support with the error log attached. The user sends it. */
export async function sendLog({ app, hub }: Pick<Services, 'app' | 'hub'>): Promise<void> {
  const { notices, session, errors, access, platform } = app;
  const { epoch } = access;
  notices.show({ title: translate('sendLog.preparing'), tone: 'success' });
  try {
    const login = (!session.isDemo && session.account?.email) || 'Demo';
    const serials = await serialNumbers(app, hub);
    const file = await errors.file();
    if (access.epoch !== epoch) return;
    const isOpen = await platform.composeMail({
      to: buildSettings.support?.mail ?? '',
      subject: `Сервисная информация. ${login}, Приложение v. ${appVersion}.`,
      text: `Сервисная информация. ${login}\r\n Приложение v. ${appVersion}.\r\n ${serials}`,
      file,
    });
    if (!isOpen) throw new Error('No mail program');
  } catch (failure) {
    logLine(`The report was not sent: ${failure}`);
    if (access.epoch === epoch) notices.show({ title: translate('sendLog.failed'), tone: 'error' });
  }
}
