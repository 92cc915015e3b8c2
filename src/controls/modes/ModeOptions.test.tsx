import { observable, runInAction } from 'mobx';
import { act, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { AppContext } from '../../ui/appContext';
import { draw, press, step } from '../../ui/navigation/testStage';
import { ModeOptions } from './ModeOptions';

const send = vi.fn<(mode: number) => void>();
let close: () => void;
let busy: { isOn: boolean };
let lifecycle: { isActive: boolean };
const options = ['off', 'economy', 'standard', 'comfort'].map((label, value) => ({ value, label }));

beforeEach(async () => {
  vi.useFakeTimers();
  send.mockClear();
  busy = observable({ isOn: false });
  const bound = {
    value: 2,
    isEnabled: true,
    get isBusy() {
      return busy.isOn;
    },
    set: send,
  };
  function View() {
    const [isOpen, setOpen] = useState(true);
    close = () => setOpen(false);
    return isOpen && <ModeOptions id="working-mode" bound={bound} options={options} />;
  }
  lifecycle = observable({ isActive: true });
  await draw(
    <AppContext value={{ foreground: new Foreground(lifecycle) } as App}>
      <View />
    </AppContext>,
  );
});
afterEach(() => vi.useRealTimers());

const tap = (mode: number) => press(`control.working-mode.${mode}`);

test('quick taps send only the last mode, and nothing if that is the current one', async () => {
  await tap(1);
  await act(() => vi.advanceTimersByTime(900));
  await tap(3);
  await act(() => vi.advanceTimersByTime(900));
  expect(send).not.toHaveBeenCalled();
  await act(() => vi.advanceTimersByTime(100));
  expect(send.mock.calls).toEqual([[3]]);

  await tap(1);
  await tap(2);
  await act(() => vi.runAllTimers());
  expect(send).toHaveBeenCalledOnce();
});

test('while a command is pending nothing can be chosen, and the focus stays', async () => {
  const chosen = document.querySelector<HTMLElement>('[data-testid="control.working-mode.2"]')!;
  chosen.focus();
  await step(() => runInAction(() => (busy.isOn = true)));
  expect(chosen.matches(':disabled')).toBe(false);
  await tap(3);
  await act(() => vi.runAllTimers());
  expect(send).not.toHaveBeenCalled();
});

test.each([
  ['the view', () => close()],
  ['the app', () => runInAction(() => (lifecycle.isActive = false))],
])('the last choice is sent once when the user leaves %s', async (_, leave) => {
  await tap(3);
  await step(leave);
  expect(send.mock.calls).toEqual([[3]]);
  await act(() => vi.runAllTimers());
  expect(send).toHaveBeenCalledOnce();
});
