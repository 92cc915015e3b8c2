import { expect, onTestFinished, test } from 'vitest';
import type { AdminUser } from '../../core/auth/admin';
import { setTimezone } from '../../core/texts/displayTime';
import { draw, texts } from '../../ui/navigation/testStage';
import type { AdminConsole } from './adminConsole';
import { UserCard } from './UserCard';

test('a user’s last activity is told by the administrator’s clock, also while an account elsewhere is open', async () => {
  setTimezone(14);
  onTestFinished(() => setTimezone(undefined));
  const user: AdminUser = {
    id: 7,
    email: 'ann@home.test',
    name: 'Ann',
    systemCount: 1,
    lastActive: new Date(2026, 2, 1, 10, 20),
    isConfirmed: true,
    isPremium: false,
    comment: '',
    migration: '',
  };
  const adminConsole = { expandedIds: new Set() } as unknown as AdminConsole;
  await draw(<UserCard user={user} adminConsole={adminConsole} />);
  expect(texts('button')[0]).toContain('10:20');
});
