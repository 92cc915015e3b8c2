import { expect, onTestFinished, test, vi } from 'vitest';
import type { Settings } from '../../core/settings/appSettings';
import { localSettings } from './localSettings';

test.each([
  { phone: 'UTC+5:30', offset: -330, hours: 5 },
  { phone: 'UTC-3:30', offset: 210, hours: -3 },
  { phone: 'UTC+5:30', offset: -330, chosen: 7, hours: 7 },
])('the time zone of a phone at $phone is $hours where the user has chosen $chosen', ({ offset, chosen, hours }) => {
  const clock = vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(offset);
  onTestFinished(() => clock.mockRestore());
  const settings = { current: { timezone: chosen } } as Settings;
  expect(localSettings(settings, { language: 'en' }).timezone.local!.get()).toBe(hours);
});
