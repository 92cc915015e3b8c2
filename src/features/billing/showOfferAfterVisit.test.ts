import { expect, test, vi } from 'vitest';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { Notices } from '../../core/notices';
import { Settings } from '../../core/settings/appSettings';
import { Prompts } from '../../core/settings/prompts';
import { memoryPreferences } from '../../platform/preferences';
import { AppNavigator } from '../../ui/navigation/navigator';
import { showOfferAfterVisit } from './showOfferAfterVisit';

const past = new Date(2020, 1);

test.each([
  { who: 'a demo user', cabinet: 'old', isDemo: true, hasPaidTariff: false, sheets: [1, 0, 0] },
  { who: 'a paying user', cabinet: 'old', isDemo: false, hasPaidTariff: true, sheets: [1, 1, 0] },
  { who: 'a user who does not pay', cabinet: 'old', isDemo: false, hasPaidTariff: false, sheets: [1, 1, 1] },
  { who: 'a user of the new cabinet', cabinet: 'new', isDemo: false, hasPaidTariff: false, sheets: [1, 0, 0] },
])('$who sees at most one sheet per visit', async ({ cabinet, isDemo, hasPaidTariff, sheets }) => {
  const preferences = memoryPreferences();
  const settings = new Settings(preferences, new Notices());
  await settings.change({ surveyDate: past, premiumOfferDate: past, simCardOfferDate: past });
  const app = { prompts: new Prompts(settings, preferences), session: { isDemo }, access: { cabinet } };
  const navigator = new AppNavigator();
  const sheet = vi.spyOn(navigator, 'sheet').mockResolvedValue(undefined);
  const seen = [];
  for (let visit = 0; visit < 3; visit++) {
    await showOfferAfterVisit(navigator, app as App, { billing: { hasPaidTariff } } as unknown as Hub);
    seen.push(sheet.mock.calls.length);
    sheet.mockClear();
  }
  expect(seen).toEqual(sheets);
});
