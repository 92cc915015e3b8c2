import { chmodSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { Cabinet } from './accounts';
import type { Cloud } from './cloud';

type Kept = [token: string, email: string, cabinet: Cabinet];

/** Keeps sessions in a file, so that users stay signed in when the stand-in cloud restarts. */
export function keepSessions(cloud: Cloud, file: string): void {
  const kept: Kept[] = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : [];
  for (const [token, email, cabinet] of kept) if (cloud.account(email, cabinet)) cloud.signIn(email, cabinet, token);
  let written = '';
  setInterval(() => {
    const sessions = [...cloud.sessions.values()].map(({ token, account, cabinet }) => [token, account.email, cabinet]);
    const text = JSON.stringify(sessions);
    if (text === written) return;
    writeFileSync(file, (written = text), { mode: 0o600 });
    // The mode above applies only to new files
    chmodSync(file, 0o600);
  }, 500).unref();
}
