import { afterEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { press, step, texts } from '../../../ui/navigation/testStage';
import { showTile, whenDrawn } from './testTile';

const boiler = 0x1024001;
const singleHeating = 0x2005001;
const heatingSystem = 0x2006001;

afterEach(() => void vi.useRealTimers());

test('four taps on the target of a boiler make one command three seconds later', async () => {
  const { home } = await showTile(boiler, 22);
  vi.useFakeTimers();
  for (let tap = 0; tap < 4; tap++) await press('dashboard.command.5.22.setpoint.up');
  expect(texts('[data-testid="tile.boiler.target"] span span span')).toEqual(['64,0°']);
  await step(() => vi.advanceTimersByTime(2999));
  expect(home.commands.commands).toEqual([]);
  await step(() => vi.advanceTimersByTime(1));
  expect(home.commands.commands).toMatchObject([{ payload: { settings: { coolant: { setpoint: 64 } } } }]);
});

test.each<[string, JsonMap, string[]]>([
  ['by the water', {}, ['setpoint.down', 'setpoint.up', 'heating', 'mode.0', 'mode.1']],
  ['by the weather', { 'settings.coolant.mode': 2 }, ['heating', 'mode.0', 'mode.1', 'mode.2']],
  ['with its bypass on', { 'settings.global.bypass': true }, []],
  ['for a programme', { blocked: true }, []],
  ['out of reach', { 'state.status': 0 }, []],
])('what can be changed on the tile of a boiler that heats %s', async (_, values, names) => {
  await showTile(boiler, 22, values);
  const controls = [...document.querySelectorAll<HTMLElement>('[data-testid^="dashboard.command."]')];
  const usable = controls.filter((control) => !control.matches(':disabled, [data-disabled]'));
  expect(usable.map((control) => control.dataset.testid!.replace('dashboard.command.5.22.', ''))).toEqual(names);
});

test.each<[JsonMap, string]>([
  [{ blocked: true }, 'Command is unavailable in the current device state'],
  [{ 'state.status': 0 }, 'No connection to the device'],
])('a tap on a locked button beside the target of a circuit with %o tells why', async (values, reason) => {
  const { notices } = await showTile(singleHeating, 2, values);
  await press('dashboard.command.5.2.setpoint.up');
  expect(notices.current?.title).toBe(reason);
});

test('the hot water tile of a boiler shows only whether the water is being heated', async () => {
  await showTile(boiler, 20);
  expect(document.querySelectorAll('[data-testid="tile.dhw.activity"] [role="img"]')).toHaveLength(1);
});

test.each([
  [singleHeating, ['Эконом', 'Стандарт', 'Комфорт', 'Лето', 'По расписанию', 'Своя', 'Выключен']],
  [heatingSystem, ['Эконом', 'Стандарт', 'Комфорт', 'По расписанию', 'Лето', 'Выключен']],
])('the working modes of %i are listed in their order', async (type, names) => {
  await showTile(type, 2);
  await press('dashboard.command.5.2.mode');
  await whenDrawn();
  expect(texts('[role="menuitemradio"]')).toEqual(names);
});

test.each([
  [1, false],
  [3, true],
])('a mixer with preset %i shows its water: %s', async (preset, hasWater) => {
  await showTile(0x101a001, preset);
  expect(texts('[data-testid="tile.body"]').join().includes('°')).toBe(hasWater);
});

test('a circuit shows its water temperature beside that of the room, each with a caption', async () => {
  await showTile(singleHeating, 4);
  const captions = ['actual', 'coolant'].map((id) => texts(`[data-testid="tile.circuit.${id}"]`).join());
  expect(captions).toEqual([expect.stringContaining('Сейчас'), expect.stringContaining('Подача')]);
});

test('an update of a circuit redraws only its own cell', async () => {
  const { object } = await showTile(heatingSystem, 3);
  const read = vi.spyOn(object, 'valueAt');
  const [, circuit] = object.relatedObjects;
  await step(() => circuit!.patch([{ jsonpath: '$.dashboard.actual', operation: 'update', value: 19.5 }]));
  expect(texts('li strong')).toContain('19,5°');
  expect(read).not.toHaveBeenCalled();
});

test.each([
  [boiler, 20],
  [boiler, 22],
  [singleHeating, 2],
  [heatingSystem, 2],
])('an update of the controller does not redraw a tile of type %i with preset %i', async (type, preset) => {
  const onRender = vi.fn();
  const { home, object } = await showTile(type, preset, { system_id: 1 }, onRender);
  const system = home.open(0x1001001, { id: 1, system_id: 1 });
  await step(() => {
    object.relatedObjects = [system, object];
    object.reportChange();
  });
  onRender.mockClear();
  await step(() => system.patch([{ jsonpath: '$.state.seen', operation: 'update', value: 1 }]));
  expect(onRender).not.toHaveBeenCalled();
});
