import { act, type ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { SampleHome } from '../../tests/showcase/sampleHome';
import { TileStage } from '../../tests/showcase/TileStage';
import type { JsonMap } from '../core/json/json';
import { Notices } from '../core/notices';
import { setTexts } from '../core/texts/translate';
import { draw, press, texts } from '../ui/navigation/testStage';
import { ObjectLine } from './ObjectLine';
import { PowerSwitch } from './PowerSwitch';

setTexts('ru', {});

const thermometer = 0x100c001;
const relay = 0x1014001;

/** Waits for the lazy-loaded icons and menus. */
async function loaded() {
  for (let i = 0; i < 2; i++) await act(() => vi.dynamicImportSettled());
}

function open(type: number, more: JsonMap) {
  const notices = new Notices();
  const home = new SampleHome(notices);
  const object = home.open(type, { id: 5, name: 'Зал', ...more });
  const show = async (view: ReactNode) => {
    await draw(<TileStage notices={notices}>{view}</TileStage>);
    await loaded();
  };
  return { notices, object, show, sent: () => home.commands.commands.map(({ payload }) => payload) };
}

test.each([
  [thermometer, { status: 7, value: 21.46 }, 'ЗалД1.121,5°C'],
  [thermometer, { status: 8, value: -3 }, 'ЗалД1.1-3,0°C'],
  [thermometer, { status: 0, value: 21.46 }, 'ЗалД1.1Нет связи'],
  [relay, { status: 9 }, 'ЗалД1.1Замкнут'],
])('the line of an object of type %i in the state %j reads "%s"', async (type, state, words) => {
  const { object, show } = open(type, { state });
  await show(<ObjectLine object={object} />);
  expect(texts(`[data-testid="object.${type}.5.Зал"]`).join()).toBe(words);
});

test.each([
  [false, 1, undefined],
  [true, 0, 'Управляет программа'],
])('the power switch sends nothing while a programme controls the object: %s', async (blocked, commands, notice) => {
  const { object, show, sent, notices } = open(relay, { blocked });
  await show(<PowerSwitch object={object} />);
  await press('object.5.power');
  expect([sent().length, notices.current?.title]).toEqual([commands, notice]);
});
