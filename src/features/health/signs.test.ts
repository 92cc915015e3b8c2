import { expect, test } from 'vitest';
import type { LinkReading } from '../../core/lists/health';
import { linkLook } from './signs';

test.for<[Partial<LinkReading> & Pick<LinkReading, 'kind'>, string, string]>([
  [{ kind: 'lora', bars: 2 }, 'qci-radio-signal-3', 'good'],
  [{ kind: 'lora', bars: 1 }, 'qci-radio-signal-1', 'poor'],
  [{ kind: 'wifi', bars: 3, isWorking: false }, 'qci-wifi-no-signal', 'bad'],
  [{ kind: 'wifi', bars: 0, isWorking: true }, 'qci-wifi-no-signal', 'bad'],
  [{ kind: 'gsm' }, 'qci-gsm-signal-4', 'unknown'],
  [{ kind: 'gsm', bars: 5 }, 'qci-gsm-signal-4', 'good'],
])('%o shows as %s, %s', ([link, icon, tone]) => {
  expect(linkLook({ bars: undefined, dbm: undefined, isWorking: undefined, ...link }, false)).toMatchObject({
    icon,
    tone,
  });
});
