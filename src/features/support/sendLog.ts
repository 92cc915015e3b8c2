import { appVersion } from '../../core/appVersion';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { Services } from '../../ui/services';
import { serialNumbers } from './controllers';

const question = 'Отправить разработчикам файл с диагностической информацией о Вашем устройстве и отчетом об ошибках?';
const advice = 'Перед отправкой обязательна консультация с тех.поддержкой.';

/** Asks first, and opens the mail then. */
export async function askToSendLog(services: Services): Promise<void> {
  const { navigator, app } = services;
  const choice = await showAlert(navigator, {
    title: translate('Sending log file'),
    text: app.access.cabinet === 'old' ? `${question}\n\n${advice}` : question,
    actions: [
      { id: 'close', label: translate('Close'), isDefault: true },
      { id: 'send', label: translate('Send') },
    ],
  });
  if (choice === 'send') await sendLog(services);
}

/** Opens a mail to support with the error log in it; the user sends it. */
export async function sendLog({ app, hub }: Pick<Services, 'app' | 'hub'>): Promise<void> {
  const { notices, session, errors, access, platform } = app;
  const { epoch } = access;
  notices.show({ title: 'Происходит составление отчета.', tone: 'success' });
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
    if (access.epoch === epoch) notices.show({ title: 'Отчет не отправлен', tone: 'error' });
  }
}
