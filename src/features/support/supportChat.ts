import type { App } from '../../core/app';
import { appVersion } from '../../core/appVersion';
import { objectSummary } from '../../core/catalog/binding/information';
import type { Hub } from '../../core/hub';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import { controllersOf, serialNumbers } from './controllers';

type Messenger = 'telegram' | 'whatsapp';

/** The accounts that are preparing a message: only one message at a time. */
const preparing = new WeakSet<Hub>();
/** Messages for a minute after their chat didn't open: browsers block a window that comes seconds after the tap. */
const unopenedMessages = new WeakMap<Hub, string>();
const messageLifetime = 60_000;

/** Opens a chat with support. The first message already contains the user's login and controllers. */
export async function openSupportChat(app: App, hub: Hub, messenger: Messenger): Promise<void> {
  const { access, notices, platform } = app;
  const address = buildSettings.support?.[messenger];
  if (!address || preparing.has(hub)) return;
  const { epoch } = access;
  preparing.add(hub);
  notices.show({ title: translate('Preparing support data'), tone: 'success' });
  try {
    const text =
      unopenedMessages.get(hub) ?? (await (access.cabinet === 'new' ? message(app, hub) : oldMessage(app, hub)));
    if (access.epoch !== epoch) return;
    const link = `${address}${address.includes('?') ? '&' : '?'}text=${encodeURIComponent(text)}`;
    if (await platform.openOutside(link)) return void unopenedMessages.delete(hub);
    unopenedMessages.set(hub, text);
    setTimeout(() => unopenedMessages.delete(hub), messageLifetime);
    throw new Error(translate('Support chat unavailable'));
  } catch {
    if (access.epoch === epoch) notices.show({ title: translate('Could not open support chat'), tone: 'error' });
  } finally {
    preparing.delete(hub);
  }
}

async function message(app: App, hub: Hub): Promise<string> {
  const { session } = app;
  const login = session.isDemo ? undefined : session.account?.email;
  const question = translate('Support question prompt');
  if (!login) return [translate('Support demo introduction', appVersion), question].join('\n\n');
  const { objects, isPartial } = await controllersOf(app, hub);
  const now = new Date();
  return [
    translate('Support account introduction', login, appVersion),
    ...objects.map((object) => objectSummary(object, now)),
    isPartial && translate('Support incomplete system data'),
    question,
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** The message for the old cabinet. Always in Russian, since support reads it. */
async function oldMessage(app: App, hub: Hub): Promise<string> {
  const { isDemo, account } = app.session;
  if (isDemo || !account) return `Добрый день! Использую демо-вход. Приложение v. ${appVersion} У меня вопрос:`;
  const serials = await serialNumbers(app, hub);
  return `Добрый день! Мой логин ${account.email}, S/N: ${serials}. Приложение v. ${appVersion}. У меня вопрос:`;
}
