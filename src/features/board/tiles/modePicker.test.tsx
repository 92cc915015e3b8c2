import { expect, test } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import { TileStage } from '../../../../tests/showcase/TileStage';
import { availableModes, modeControlOf } from '../../../core/catalog/binding/modes';
import { Notices } from '../../../core/notices';
import { setTexts } from '../../../core/texts/translate';
import { draw, press, step } from '../../../ui/navigation/testStage';
import { ModePicker } from './ModePicker';
import { whenDrawn } from './testTile';

setTexts('ru', {});

test('a command is sent for a new working mode, but not for the current one', async () => {
  const notices = new Notices();
  const home = new SampleHome(notices);
  const object = home.open(0x2007001, { id: 5 });
  const options = availableModes(object, modeControlOf(object)!);
  await draw(
    <TileStage notices={notices}>
      <ModePicker object={object} options={options} id="pick" />
    </TileStage>,
  );
  await whenDrawn();
  for (const mode of [object.valueAt('dashboard.mode.global'), 3]) {
    await press('pick.mode');
    await whenDrawn();
    await step(() => document.querySelector<HTMLElement>(`[data-testid="pick.mode.${mode}"]`)!.click());
  }
  expect(home.commands.commands.map(({ payload }) => payload)).toEqual([{ mode: 3 }]);
});
