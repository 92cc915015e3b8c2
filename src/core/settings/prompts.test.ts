import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { Notices } from '../notices';
import { Settings } from './appSettings';
import { type Prompt, Prompts } from './prompts';

const day = 24 * 60 * 60 * 1000;
const user = { isDemo: false, hasPaidTariff: false };

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function start() {
  const preferences = memoryPreferences();
  const settings = new Settings(preferences, new Notices());
  return { settings, prompts: new Prompts(settings, preferences) };
}

/** Days until the prompt is due, at most 60. */
async function daysUntilDue(prompts: Prompts, prompt: Prompt): Promise<number> {
  for (let days = 0; days < 60; days++) {
    if (await prompts.isDue(prompt, user)) return days;
    vi.advanceTimersByTime(day);
  }
  return 60;
}

test.each([
  { prompt: 'survey', first: [1, 30], again: [31, 45] },
  { prompt: 'premium', first: [1, 2], again: [21, 30] },
  { prompt: 'simCard', first: [1, 2], again: [21, 30] },
] as const)('$prompt waits before its first time and after each', async ({ prompt, first, again }) => {
  for (const [draw, random] of [0, 0.999].entries()) {
    vi.spyOn(Math, 'random').mockReturnValue(random);
    const { prompts } = start();
    expect(await daysUntilDue(prompts, prompt)).toBe(first[draw]);
    expect(await Promise.all([prompts.claim(prompt, user), prompts.claim(prompt, user)])).toEqual([true, false]);
    expect(await daysUntilDue(prompts, prompt)).toBe(again[draw]);
  }
});

test.each([
  { prompt: 'lowBattery', pause: 14 * day + 10_000 },
  { prompt: 'newCabinet', pause: day },
  { prompt: 'appUpdate', pause: day - 1 },
] as const)('$prompt is due at once, and again after its pause', async ({ prompt, pause }) => {
  const { settings, prompts } = start();
  await settings.change({ moveUrl: 'https://my' });
  expect(await Promise.all([prompts.claim(prompt, user), prompts.claim(prompt, user)])).toEqual([true, false]);
  vi.advanceTimersByTime(pause);
  expect(await prompts.isDue(prompt, user)).toBe(false);
  vi.advanceTimersByTime(1);
  expect(await prompts.isDue(prompt, user)).toBe(true);
});

test('offers depend on the account, and developers see some every time', async () => {
  const { settings, prompts } = start();
  const past = new Date(Date.now() - day);
  const due = async (account: typeof user) => {
    const all: Prompt[] = ['survey', 'premium', 'simCard', 'lowBattery', 'newCabinet'];
    const answers = await Promise.all(all.map((prompt) => prompts.isDue(prompt, account)));
    return all.filter((_, i) => answers[i]);
  };
  const dates = { surveyDate: past, premiumOfferDate: past, simCardOfferDate: past, lowBatteryDate: past };
  await settings.change(dates);
  expect(await due(user)).toEqual(['survey', 'premium', 'simCard', 'lowBattery']);
  // The cloud may offer the new cabinet without its address.
  await settings.change({ moveUrl: '' });
  expect(await due({ ...user, hasPaidTariff: true })).toEqual(['survey', 'simCard', 'lowBattery', 'newCabinet']);
  expect(await due({ ...user, isDemo: true })).toEqual(['survey', 'lowBattery']);
  const future = new Date(Date.now() + day);
  await settings.change({ debugEnabled: true, simCardOfferDate: future, lowBatteryDate: future, surveyDate: future });
  expect(await due(user)).toEqual(['premium', 'simCard', 'lowBattery', 'newCabinet']);
});
