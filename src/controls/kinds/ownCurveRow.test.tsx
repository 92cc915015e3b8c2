import { expect, test } from 'vitest';
import { openTestObject, withSettings } from '../../core/catalog/binding/testObject';
import { controlsOf } from '../../core/catalog/binding/values';
import type { CurveControl, SelectControl } from '../../core/catalog/controls';
import type { Json } from '../../core/json/json';
import { drawNavigator, press, step } from '../../ui/navigation/testStage';
import CurveSetting from './CurveSetting';
import { OwnCurveRow } from './OwnCurveRow';

const outside = { min: -40, max: 20, isInverted: true };
const control = { outside, setpoint: { min: 20, max: 90 }, precision: 1, maxPoints: 5 } as CurveControl;
const defaultPoints = [
  { outside: -40, setpoint: 70 },
  { outside: 20, setpoint: 30 },
];

test('the default points of a new curve are stored only if the user saves them and no other phone has stored a curve', async () => {
  const navigator = await drawNavigator({});
  const stored: Json[] = [];
  const bound = { value: null as Json, isBusy: false, isEnabled: true, set: (curve: Json) => void stored.push(curve) };
  await step(() => void navigator.push(() => <OwnCurveRow title="Own" bound={bound} control={control} />, {}));
  const open = () => step(() => document.querySelector('button')!.click());
  await open();
  await press('nav.back');
  expect(stored).toEqual([]);
  await open();
  await press('editor.save');
  expect(stored).toEqual([defaultPoints]);
  await open();
  bound.value = [{ outside: -20, setpoint: 60 }];
  await press('editor.save');
  expect(stored).toEqual([defaultPoints]);
});

test.each([
  ['with the default points', undefined, { number: 17, points: defaultPoints }],
  ['with the points that another phone has stored in the meantime', [{ outside: -20, setpoint: 60 }], { number: 17 }],
])('the own curve is chosen in one command, %s', async (_, storedPoints, otc) => {
  const options = ['5', '17'].map((value) => ({ value, label: 'one' }));
  const choice = { id: 'curve', kind: 'select', path: 'otc.number', caption: 'one', options };
  const own = { ...control, id: 'own', kind: 'otc', path: 'otc.points', caption: 'one' };
  const { object, sent, finish } = openTestObject(withSettings(choice, own), { otc: { number: 5 } });
  const [select] = controlsOf(object) as SelectControl[];
  const navigator = await drawNavigator({ theme: {} });
  const Settings = () => <CurveSetting object={object} control={select!} title="Curve" isDisabled={false} />;
  await step(() => void navigator.push(Settings, {}));
  await step(() => document.querySelector('button')!.click());
  await step(() => document.querySelector<HTMLElement>('[role=option][data-testid="pza.curve.17"]')!.click());
  if (storedPoints)
    await step(() => object.patch([{ jsonpath: '$.otc.points', operation: 'update', value: storedPoints }]));
  await press('editor.save');
  await step(() => finish(1, { code: 0x20004 }));
  expect(sent.map(({ data }) => data)).toEqual([{ otc }]);
});
