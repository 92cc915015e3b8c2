import { beforeAll, expect, test } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import { TileStage } from '../../../../tests/showcase/TileStage';
import { setJsonAtPath } from '../../../core/json/write';
import { Notices } from '../../../core/notices';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { setTexts } from '../../../core/texts/translate';
import { draw, step, texts } from '../../../ui/navigation/testStage';
import { Phases } from './Phases';
import { useUpdateWatch } from './useUpdateWatch';

beforeAll(() => setTexts('en', {}));

test('a meter shows its only phase, or all three and their total', async () => {
  const home = new SampleHome(new Notices());
  const drawn = async (type: number) => {
    const object = home.open(type, { id: type });
    setJsonAtPath(object.ownJson, ['dashboard'], {
      phases: { a: { current: 5, voltage: 229.96, power: 1.4 }, b: { voltage: 230 } },
      total_power: 3.6,
    });
    await draw(
      <TileStage notices={new Notices()}>
        <Phases object={object} />
      </TileStage>,
    );
    const rows = texts('tbody tr, section > p');
    document.body.replaceChildren();
    return rows;
  };
  expect(await drawn(0x1018001)).toEqual(['Phase A5.00230.01.40']);
  expect(await drawn(0x1018002)).toEqual([
    'Phase A5.00230.01.40',
    'Phase B—230.0—',
    'Phase C———',
    'Total power3.60 kW',
  ]);
  expect(await drawn(0x100c001)).toEqual([]);
});

test('the user is notified once when a controller is back after an update', async () => {
  const notices = new Notices();
  const Watch = ({ object }: { object: CloudObject }) => {
    useUpdateWatch(object);
    return null;
  };
  const system = new SampleHome(notices).open(0x1001006, { id: 412 });
  const turn = (status: number) =>
    step(() => system.patch([{ jsonpath: '$.state.status', operation: 'update', value: status }]));
  await draw(
    <TileStage notices={notices}>
      <Watch object={system} />
    </TileStage>,
  );
  const noticeTitles: (string | undefined)[] = [];
  for (const status of [19, 3, 21, 0, 3, 21, 19, 3, 21, 3]) {
    await turn(status);
    noticeTitles.push(notices.current?.title);
    notices.hide();
  }
  const done = 'The controller is up to date';
  expect(noticeTitles.map((title, at) => title && [title, at])).toEqual(
    noticeTitles.map((_, at) => ([6, 9].includes(at) ? [done, at] : undefined)),
  );
});
