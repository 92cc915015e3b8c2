import { expect, test, vi } from 'vitest';
import type { App } from '../core/app';
import { CloudObject } from '../core/objects/cloudObject';
import { AppContext } from '../ui/appContext';
import { draw, press, step, texts } from '../ui/navigation/testStage';
import { ObjectLine } from './ObjectLine';
import { ObjectRows } from './ObjectRows';

const app = { theme: { isDark: false } } as App;
const objectNamed = (id: number, name: string) =>
  new CloudObject({ id, type: 0x1018001, name, system_id: 7, state: { status: 3 } });

test.each([
  [400, 0],
  [250, 2],
])('in a list %d pixels wide, %d lines show the state below the name', async (width, count) => {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(private readonly tell: () => void) {}
      observe(list: Element) {
        Object.defineProperty(list, 'clientWidth', { value: width });
        this.tell();
      }
      disconnect() {}
    },
  );
  const objects = [objectNamed(1, 'Hall'), objectNamed(2, 'Bathroom under the roof')];
  // A controller's name never moves the states, however long it is.
  const systems = [objectNamed(7, 'The house between the river and the old mill'), objectNamed(8, 'Cottage')];
  await draw(
    <AppContext value={app}>
      <ObjectRows objects={objects} systems={() => systems} />
    </AppContext>,
  );
  expect(texts('[data-high]')).toHaveLength(count);
});

test.each([
  [
    ['House', 'House', 'Cottage'],
    ['House QC1—', 'House QC2—', 'Cottage—'],
  ],
  [['House'], ['—']],
])('devices of the controllers %j show controller and state as %j', async (names, expected) => {
  const systems = names.map(
    (name, at) => new CloudObject({ id: at + 1, type: 0x1001006, name, serial_number: `QC${at + 1}` }),
  );
  const devices = systems.map(({ id }) => new CloudObject({ id: id + 10, type: 0x1024001, name: '', system_id: id }));
  const getSystems = vi.fn(() => systems);
  await draw(
    <AppContext value={app}>
      <ObjectRows objects={devices} systems={getSystems} />
    </AppContext>,
  );
  expect(texts('[data-testid^=object]:not([data-testid$=icon])')).toEqual(expected);
  // Computed once for all lines, and again after an event of a controller.
  await step(() => systems[0]!.reportChange());
  expect(getSystems.mock.calls.length).toBeLessThan(3);
});

test('a tap on the icon unfolds the object, a tap beside it opens its page', async () => {
  const done: string[] = [];
  const fold = { label: 'Unfold', isOpen: false, toggle: () => void done.push('unfolded') };
  await draw(
    <AppContext value={app}>
      <ObjectLine object={objectNamed(412, 'House')} fold={fold} onPress={() => void done.push('opened')} />
    </AppContext>,
  );
  await press(`object.${0x1018001}.412.House.icon`);
  await press(`object.${0x1018001}.412.House`);
  expect(done).toEqual(['unfolded', 'opened']);
});

test('an update that changes nothing in the line does not re-render it', async () => {
  const object = objectNamed(412, 'House');
  let renders = 0;
  const fold = {
    label: 'Unfold',
    get isOpen() {
      renders++;
      return false;
    },
    toggle() {},
  };
  await draw(
    <AppContext value={app}>
      <ObjectLine object={object} fold={fold} />
    </AppContext>,
  );
  const firstRenders = renders;
  await step(() => object.patch([{ jsonpath: 'order', value: 7 }]));
  expect(renders).toBe(firstRenders);
  await step(() => object.patch([{ jsonpath: 'name', value: 'Cottage' }]));
  expect(renders).toBeGreaterThan(firstRenders);
});
