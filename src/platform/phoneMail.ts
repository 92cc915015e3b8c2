import { AppLauncher } from '@capacitor/app-launcher';
import { EmailComposer } from 'capacitor-email-composer';
import { type Mail, mailLink } from './mail';
import { base64 } from './phoneFiles';

/** Opens the phone's mail program with everything filled in. */
export async function mailOnPhone(mail: Mail): Promise<boolean> {
  const { to, subject, text, file } = mail;
  const { hasAccount } = await EmailComposer.hasAccount();
  // Other mail programs open by a link, which can't carry the file.
  if (!hasAccount) return (await AppLauncher.openUrl({ url: mailLink(mail) })).completed;
  const attachments = file && [{ type: 'base64' as const, path: await base64(file), name: file.name }];
  await EmailComposer.open({ to: [to], subject, body: text, attachments });
  return true;
}
