import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { OperationLog } from '../../core/log/operationLog';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { Diagnostics } from './diagnostics';
import { codeText, exportRecords, resultText, summaryOf } from './records';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

function open() {
  const log = new OperationLog();
  const page = new Diagnostics(log);
  page.open();
  onTestFinished(() => page.close());
  return { log, page };
}

const settled = () => new Promise((resolve) => setTimeout(resolve));

test.each([
  [{ code: 131073 }, 'The system did not answer in time', '0x20001'],
  [{ code: 262146, command: 0 }, 'Settings accepted, not checked yet', '0x40002'],
  [{ code: 262146, command: 5 }, 'Unknown code', '0x40002'],
  [{ code: 0 }, 'Done', '0x0'],
  [{}, 'No code given', '—'],
])('the result %j', (details, result, code) => {
  const { log } = open();
  log.record('command', 'commandResult', details);
  const record = log.records[0]!;
  expect([resultText(record), codeText(record.details.code)]).toEqual([result, code]);
  expect(summaryOf(record)).toContain(`${result} · ${code}`);
});

test('the page finds all records of an operation, stands still while paused, and resets with another account', async () => {
  const { log, page } = open();
  log.record('command', 'commandResult', { operation_id: 'op-1', code: 131073 }, { level: 'error' });
  log.record('http', 'requestFinished', { operation_id: 'op-1', method: 'POST', path: '/api', status: 200 });
  log.record('http', 'requestFinished', { operation_id: 'op-2' });
  await settled();
  const shown = () => page.shownRecords.map(({ sequence }) => sequence);
  expect(shown()).toEqual([3, 2, 1]);
  page.searchFor(' 0X20001 ');
  expect(shown()).toEqual([1]);
  page.setScope('command');
  page.showRelated('op-1');
  expect(shown()).toEqual([2, 1]);

  page.setPaused(true);
  log.record('http', 'requestStarted', { operation_id: 'op-1' });
  await settled();
  expect(shown()).toEqual([2, 1]);
  page.setPaused(false);
  expect(shown()).toEqual([4, 2, 1]);

  page.setPaused(true);
  log.startSession();
  log.record('sse', 'sseConnected');
  await settled();
  expect([page.isPaused, page.search, shown()]).toEqual([false, '', [5]]);
});

test('an export for support keeps to its size limit by dropping the oldest records', () => {
  const { log } = open();
  for (let at = 0; at < 900; at++) log.record('http', 'requestFailed', { cause: 'ж'.repeat(150) });
  const { records } = log;
  const { format, records: kept } = JSON.parse(exportRecords([...records, ...records].toReversed()));
  expect(format).toBe(1);
  expect(kept.length).toBeGreaterThan(900);
  expect(kept.length).toBeLessThan(1800);
  expect(kept.at(-1).time).toBe(records.at(-1)!.time.toISOString());
});
