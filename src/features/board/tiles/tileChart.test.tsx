import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import { Foreground } from '../../../core/api/foreground';
import { tilePreset } from '../../../core/board/presets';
import { Charts } from '../../../core/charts/charts';
import type { Hub } from '../../../core/hub';
import type { JsonMap } from '../../../core/json/json';
import { Notices } from '../../../core/notices';
import type { StreamListener } from '../../../core/realtime/eventStream';
import { setTexts } from '../../../core/texts/translate';
import { AppContext, HubContext } from '../../../ui/appContext';
import { draw, step, texts } from '../../../ui/navigation/testStage';
import { TileContext, type TileFrame } from './tile';
import TileChart from './TileChart';

const thermometer = 0x100c001;
const relay = 0x1014001;
const hour = 3600;

async function show(type: number, preset: number, state: JsonMap) {
  setTexts('en', {});
  const object = new SampleHome(new Notices()).open(type, { id: 5, state });
  let listener: StreamListener | undefined;
  const open = vi.fn(() => ({ isLost: false, follow: (given: StreamListener) => (listener = given), stop: vi.fn() }));
  const charts = new Charts({ streams: { open } } as never);
  const hub = { charts } as unknown as Hub;
  const foreground = new Foreground({ isActive: true });
  const app = { theme: {}, foreground, settings: { current: {} }, platform: { screen: { textScale: 1 } } } as never;
  await draw(
    <AppContext value={app}>
      <HubContext value={hub}>
        <TileContext value={{ object, mode: 'live' } as unknown as TileFrame}>
          <TileChart preset={tilePreset(type, preset)!} width={374} />
        </TileContext>
      </HubContext>
    </AppContext>,
  );
  const connect = () => act(() => new Promise((resolve) => setTimeout(resolve, 350)));
  await connect();
  const end = Math.trunc(Date.now() / 1000) - 60;
  const sendHistory = (line: number, intervals: JsonMap) => {
    const data = JSON.stringify({ time: { begin: end - 4 * hour, end }, graphs: { 5: { [line]: { intervals } } } });
    return step(() => listener!.event({ id: undefined, type: 'create', data }));
  };
  const reconnect = () => {
    charts.graphs!.restart();
    return connect();
  };
  return { object, open, sendHistory, reconnect };
}

test('the line of a tile covers a day and ends with the value that the tile shows', async () => {
  const { open, sendHistory, object, reconnect } = await show(thermometer, 2, { status: 7, value: 24.04 });
  expect(texts('p')).toEqual(['Loading data']);
  expect(open.mock.calls[0]).toMatchObject([{}, { query: { graphs: '[{"object_id":5,"index":["2"]}]' } }]);
  await sendHistory(2, { time: [0, hour, hour], types: [1, 1, 1], values: [2000, 2100, 1950] });
  const ends = () => texts('[data-testid="tile.preset-chart"] span').slice(0, 2);
  expect(ends()).toEqual(['24.0', '19.5']);
  await step(() => {
    object.ownJson.state = { status: 7, value: 25 };
    object.reportChange();
  });
  expect(ends()).toEqual(['25.0', '19.5']);
  // History from a new connection is shown at once.
  await reconnect();
  await sendHistory(2, { time: [0, hour, hour], types: [1, 1, 1], values: [2000, 1800, 1950] });
  expect(ends()).toEqual(['25.0', '18.0']);
});

test('the strip of a relay shows only whether it was on', async () => {
  const { sendHistory } = await show(relay, 2, { status: 5 });
  await sendHistory(1, { time: [0, hour, hour], types: [1, 1, 0], statuses: [5, 6] });
  const colours = [...document.querySelectorAll('path')].map((path) => path.getAttribute('fill'));
  expect(colours.toSorted()).toEqual(['transparent', 'var(--accent)', 'var(--idle)']);
});
