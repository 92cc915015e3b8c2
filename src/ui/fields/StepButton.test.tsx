import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { draw, press, step } from '../navigation/testStage';
import { StepButton } from './StepButton';

const touch = (type: string) =>
  step(() =>
    document
      .querySelector('button')!
      .dispatchEvent(new PointerEvent(type, { bubbles: true, button: 0, pointerId: 1, pointerType: 'touch' })),
  );

test('a touch steps on release, but not if it becomes a scroll', async () => {
  const onStep = vi.fn(() => true);
  await draw(<StepButton direction="up" onStep={onStep} isDisabled={false} id="up" />);
  await touch('pointerdown');
  expect(document.querySelector('[data-pressed]')).not.toBeNull();
  await touch('pointercancel');
  expect(onStep).not.toHaveBeenCalled();
  await press('up');
  expect(onStep.mock.calls).toEqual([[1]]);
});

test('a button that was held while its number was sent reacts to the next tap', async () => {
  vi.useFakeTimers();
  let setBusy = (_isBusy: boolean) => {};
  const onStep = vi.fn<(times: number) => boolean>();
  function View() {
    const [isBusy, set] = useState(false);
    setBusy = set;
    return <StepButton direction="up" onStep={onStep} isDisabled={isBusy} isBusy={isBusy} id="up" />;
  }
  await draw(<View />);
  await touch('pointerdown');
  await step(() => setBusy(true));
  await step(() => vi.advanceTimersByTime(600));
  await touch('pointerup');
  // Browsers send no click after a long press.
  await step(() => vi.runAllTimers());
  await step(() => setBusy(false));
  onStep.mockClear();
  await press('up');
  expect(onStep.mock.calls).toEqual([[1]]);
  vi.useRealTimers();
});
