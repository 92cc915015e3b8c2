import { chmodSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { Cabinet } from './accounts';
import type { Cloud } from './cloud';

type StoredSession = [token: string, email: string, cabinet: Cabinet];

/** Keeps sessions in a file, so that users stay signed in when the stand-in cloud restarts. */
export function keepSessions(cloud: Cloud, file: string): void {
  const storedSessions: StoredSession[] = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : [];
  for (const [token, email, cabinet] of storedSessions)
    if (cloud.account(email, cabinet)) cloud.signIn(email, cabinet, token);
  let savedText = '';
  setInterval(() => {
    const sessions = [...cloud.sessions.values()].map(({ token, account, cabinet }) => [token, account.email, cabinet]);
    const text = JSON.stringify(sessions);
    if (text === savedText) return;
    writeFileSync(file, (savedText = text), { mode: 0o600 });
    // The mode above applies only to new files
    chmodSync(file, 0o600);
  }, 500).unref();
}
