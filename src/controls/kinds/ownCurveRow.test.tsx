import { expect, test } from 'vitest';
import type { CurveControl } from '../../core/catalog/controls';
import type { Json } from '../../core/json/json';
import { drawNavigator, press, step } from '../../ui/navigation/testStage';
import { OwnCurveRow } from './OwnCurveRow';

const outside = { min: -40, max: 20, isInverted: true };
const control = { outside, setpoint: { min: 20, max: 90 }, precision: 1, maxPoints: 5 } as CurveControl;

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
  const points = [
    { outside: -40, setpoint: 70 },
    { outside: 20, setpoint: 30 },
  ];
  expect(stored).toEqual([points]);
  await open();
  bound.value = [{ outside: -20, setpoint: 60 }];
  await press('editor.save');
  expect(stored).toEqual([points]);
});
