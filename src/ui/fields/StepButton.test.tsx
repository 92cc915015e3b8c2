import { expect, test, vi } from 'vitest';
import { draw, press, step } from '../navigation/testStage';
import { StepButton } from './StepButton';

test('a finger steps when it lets go, not when it scrolls on', async () => {
  const onStep = vi.fn(() => true);
  await draw(<StepButton direction="up" onStep={onStep} isDisabled={false} id="up" />);
  const touch = (type: string) =>
    step(() =>
      document
        .querySelector('button')!
        .dispatchEvent(new PointerEvent(type, { bubbles: true, button: 0, pointerId: 1, pointerType: 'touch' })),
    );
  await touch('pointerdown');
  expect(document.querySelector('[data-pressed]')).not.toBeNull();
  await touch('pointercancel');
  expect(onStep).not.toHaveBeenCalled();
  await press('up');
  expect(onStep.mock.calls).toEqual([[1]]);
});
