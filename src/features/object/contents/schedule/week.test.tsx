/*
 * Draws a sample week and reads the labels of its bars, to check that a label names the changes of
 * a day and not each hour.
 */
import { expect, test } from 'vitest';
import { SampleHome } from '../../../../../tests/showcase/sampleHome';
import type { ScheduleControl } from '../../../../core/catalog/controls';
import { setJsonAtPath } from '../../../../core/json/write';
import { Notices } from '../../../../core/notices';
import { draw } from '../../../../ui/navigation/testStage';
import { Week } from './Week';

test('screen readers hear when a day changes', async () => {
  const object = new SampleHome(new Notices()).open(0x2007001, { id: 5 });
  // Hours 7 to 21 are 1 and the others 0, so the day changes at 7 and at 22.
  const day = Array.from({ length: 24 }, (_, hour) => Number(hour >= 7 && hour < 22));
  // The other six days are 144 hours of 1, which completes the 168 hours of a week.
  setJsonAtPath(object.ownJson, ['settings', 'week'], [...day, ...Array(144).fill(1)]);
  const options = ['Economy', 'Comfort'].map((label, value) => ({ value: String(value), label, color: '#123456' }));
  const control = { kind: 'schedule', slot: 'hour', path: 'settings.week', options } as unknown as ScheduleControl;
  await draw(<Week object={object} control={control} />);
  const names = [...document.querySelectorAll('[role=img]')].map((bar) => bar.getAttribute('aria-label'));
  // The second day never changes, so it has a single entry.
  expect(names.slice(0, 2)).toEqual(['0:00 Economy, 7:00 Comfort, 22:00 Economy', '0:00 Comfort']);
});
