import { runInAction } from 'mobx';
import { Profiler, type ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import { TileStage } from '../../../../tests/showcase/TileStage';
import { Foreground } from '../../../core/api/foreground';
import { presetsFor } from '../../../core/board/presets';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { runCatalog } from '../../../core/catalog/catalog';
import { parseCatalog } from '../../../core/catalog/parseCatalog';
import { smallDocument, smallType } from '../../../core/catalog/smallDocument';
import type { JsonMap } from '../../../core/json/json';
import { Notices } from '../../../core/notices';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { setTexts } from '../../../core/texts/translate';
import type * as icons from '../../../ui/icons/Icon';
import { Icon } from '../../../ui/icons/Icon';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { NavigatorContext } from '../../../ui/navigation/page';
import { draw, press, step, texts } from '../../../ui/navigation/testStage';
import { whenDrawn } from './testTile';
import { Tile } from './Tile';
import type { TileMode } from './tile';

// Counts drawn headers, which have an icon, unlike the faces of sensors.
vi.mock('../../../ui/icons/Icon', async (load) => ({ Icon: vi.fn((await load<typeof icons>()).Icon) }));

const relay = 0x1014001;
const thermometer = 0x100c001;
const controller = 0x1001001;

const notices = new Notices();
const foreground = new Foreground({ isActive: true });
const push = vi.fn(async () => undefined);

beforeEach(() => {
  setTexts('ru', { 'No connection to the device': 'Нет связи с устройством' });
  push.mockClear();
  notices.hide();
});
afterEach(() => void vi.useRealTimers());

function Stage({ children }: { children: ReactNode }) {
  return (
    <TileStage notices={notices} foreground={foreground}>
      <NavigatorContext value={{ push } as unknown as AppNavigator}>{children}</NavigatorContext>
    </TileStage>
  );
}

const tileOf = (object: CloudObject, mode?: TileMode) => (
  <Tile
    key={object.id}
    object={object}
    preset={presetsFor(object)[0]}
    columns={1}
    rows={1}
    width={196}
    height={124}
    mode={mode}
  />
);

const nameOf = (element: Element) => element.getAttribute('aria-label');

test('the button of a relay says why it does nothing, and shows the result of its command', async () => {
  const home = new SampleHome(notices);
  const pump = home.open(relay, { id: 5, state: { status: 0 } });
  const lamp = home.open(relay, { id: 6, state: { status: 6 } });
  await draw(<Stage>{[tileOf(pump), tileOf(lamp)]}</Stage>);
  await whenDrawn();
  await press('dashboard.command.5.1.toggle');
  expect([notices.current?.title, home.commands.commands]).toEqual(['Нет связи с устройством', []]);
  await press('dashboard.command.6.1.toggle');
  expect(home.commands.commands).toMatchObject([{ objectId: 6, payload: { state: true } }]);
  const outlines = () =>
    [...document.querySelectorAll<HTMLElement>('[data-outline]')].map((one) => one.dataset.outline);
  expect(outlines()).toEqual(['busy']);
  await step(() => home.commands.finish(home.commands.commands[0]!, true));
  expect(outlines()).toEqual(['failed']);
});

test('a tile works without the commands that are invalid in the catalog', async () => {
  const { object } = openTestObject({}, { name: 'Gate' });
  const config = { widget: { kind: 'relay' }, shot: { command: '12' }, reset: 'x' };
  const type = smallType('0x1018001', config, { widgetPresets: [{ preset: 1, size: 1 }] });
  runCatalog(parseCatalog(JSON.stringify(smallDocument([type]))));
  await draw(<Stage>{tileOf(object)}</Stage>);
  await whenDrawn();
  expect([texts('[data-testid="tile.status"]'), texts('button')]).toEqual([['states.7 по-русски'], ['Gate']]);
});

test('in edit mode a tile can only be removed', async () => {
  const home = new SampleHome(notices);
  await draw(<Stage>{tileOf(home.open(relay, { id: 5 }), 'editing')}</Stage>);
  await whenDrawn();
  const usable = [...document.querySelectorAll('button')].filter((button) => !button.closest('[inert]'));
  expect(usable.map(nameOf)).toEqual(['Delete']);
});

test('a tap opens the object, a double tap turns the tile over, and only one tile at a time shows its back', async () => {
  vi.useFakeTimers();
  const home = new SampleHome(notices);
  const [kitchen, hall] = ['Kitchen', 'Hall'].map((name, id) => home.open(thermometer, { id: id + 1, name }));
  await draw(<Stage>{[tileOf(kitchen!), tileOf(hall!)]}</Stage>);
  const pass = (ms: number) => step(() => vi.advanceTimersByTime(ms));
  const backs = () => [...document.querySelectorAll('[data-turned]')].map((card) => nameOf(card.closest('article')!));
  await press('Kitchen');
  await pass(299);
  expect(push).not.toHaveBeenCalled();
  await pass(1);
  expect(push.mock.calls).toMatchObject([[{}, { id: 1, kind: 1 }, { title: 'Kitchen' }]]);

  const turn = async (name: string) => {
    await press(name);
    await press(name);
  };
  await turn('Kitchen');
  expect(backs()).toEqual(['Kitchen']);
  await pass(5000);
  await turn('Hall');
  expect(backs()).toEqual(['Hall']);
  await pass(9999);
  expect(backs()).toEqual(['Hall']);
  await pass(1);
  expect([backs(), push.mock.calls.length]).toEqual([[], 1]);

  await turn('Hall');
  await step(() => runInAction(() => (foreground.isActive = false)));
  foreground.isActive = true;
});

test('a reading redraws the face of its tile, but neither frame nor header', async () => {
  const home = new SampleHome(notices);
  const object = home.open(thermometer, { id: 5, state: { status: 7, value: 20 } });
  await draw(<Stage>{tileOf(object)}</Stage>);
  await whenDrawn();
  const drawn = vi.mocked(Icon).mockClear();
  await step(() => object.patch([{ jsonpath: '$.state.value', operation: 'update', value: 23.5 }]));
  expect([document.body.textContent, drawn.mock.calls]).toEqual([expect.stringContaining('23,5'), []]);
  await step(() => object.patch([{ jsonpath: '$.name', operation: 'update', value: 'Attic' }]));
  expect([document.body.textContent, drawn.mock.calls.length]).toEqual([expect.stringContaining('Attic'), 1]);
});

test('a tile says that its values are old while its controller is offline', async () => {
  const home = new SampleHome(notices);
  const system = home.open(controller, { id: 1, system_id: 1, name: 'House', state: { status: 3 } });
  const object = home.open(thermometer, { id: 5, system_id: 1 });
  object.relatedObjects = [system, object];
  await draw(<Stage>{[tileOf(object), tileOf(system)]}</Stage>);
  await whenDrawn();
  const descriptions = () =>
    [...document.querySelectorAll('article')].map((tile) => tile.getAttribute('aria-description'));
  const report = (value: number) =>
    step(() => system.patch([{ jsonpath: '$.state.status', operation: 'update', value }]));
  await report(0);
  expect([descriptions(), texts('header p')]).toEqual([['Offline last data hint', null], ['Нет связи · House']]);
  await report(3);
  expect([descriptions(), texts('header p')]).toEqual([[null, null], ['House']]);
});

test('tiles tell apart two controllers with the same name', async () => {
  const home = new SampleHome(notices);
  const open = (id: number) =>
    home.open(controller, { id, system_id: id, name: 'House', serial_number: `QC${id}`, connection: { port: 12 } });
  const systems = [open(1), open(2)];
  const lamps = systems.map(({ id }) => home.open(relay, { id: id + 10, system_id: id }));
  for (const lamp of lamps) lamp.relatedObjects = [...systems, ...lamps];
  await draw(<Stage>{lamps.map((lamp) => tileOf(lamp))}</Stage>);
  await whenDrawn();
  expect(texts('header p')).toEqual(['House QC1', 'House QC2']);
});

test('an update of an object redraws only its own tile, and drawing measures no element', async () => {
  const sizes = ['getBoundingClientRect', 'getClientRects'] as const;
  const measured = sizes.map((name) => vi.spyOn(Element.prototype, name));
  const home = new SampleHome(notices);
  const system = home.open(controller, { id: 1, system_id: 1, name: 'House' });
  const open = (type: number, id: number, more: JsonMap = {}) => home.open(type, { id, system_id: 1, ...more });
  const devices = Array.from({ length: 59 }, (_, at) => open(at % 2 ? relay : thermometer, at + 2));
  const all = [system, ...devices];
  for (const object of all) object.relatedObjects = all;
  const draws = new Map<string, number>();
  const count = (id: string) => void draws.set(id, (draws.get(id) ?? 0) + 1);
  await draw(
    <Stage>
      {all.map((object) => (
        <Profiler key={object.id} id={String(object.id)} onRender={count}>
          {tileOf(object)}
        </Profiler>
      ))}
    </Stage>,
  );
  await whenDrawn();
  for (const object of [system, devices[0]!, devices[1]!]) {
    draws.clear();
    for (let event = 0; event < 100; event++)
      await step(() => object.patch([{ jsonpath: '$.state.seen', operation: 'update', value: event }]));
    expect(Object.fromEntries(draws)).toEqual({ [object.id]: 100 });
  }
  for (const spy of measured) expect(spy).not.toHaveBeenCalled();
});
