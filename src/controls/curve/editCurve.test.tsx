import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { Foreground } from '../../core/api/foreground';
import { drawNavigator, press, step } from '../../ui/navigation/testStage';
import { editCurve } from './editCurve';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test('the editor keeps its choice while an event covers it, but takes over a curve that is set elsewhere', async () => {
  const navigator = await drawNavigator({ foreground: new Foreground({ isActive: true }), theme: {} });
  const openAndChoose = async () => {
    const stored = observable({ curve: '1' });
    const options = ['1', '2', '3'].map((value) => ({ value, label: value }));
    const question = {
      title: 'Curve',
      options,
      isEnabled: true,
      get curve() {
        return stored.curve;
      },
    };
    let answer!: ReturnType<typeof editCurve>;
    await step(() => (answer = editCurve(navigator, question)));
    await step(() => document.querySelector<HTMLElement>('[role=option][data-testid="pza.curve.2"]')!.click());
    await step(() => void navigator.push(Event, {}));
    await press('Seen');
    return { stored, answer };
  };
  const firstEditor = await openAndChoose();
  await press('editor.save');
  expect(await firstEditor.answer).toMatchObject({ curve: '2' });

  const secondEditor = await openAndChoose();
  await step(() => runInAction(() => (secondEditor.stored.curve = '3')));
  await press('editor.save');
  expect(await secondEditor.answer).toMatchObject({ curve: '3' });
});

test('without a connection, "Save" leaves the editor open with the chosen curve', async () => {
  const { app, navigator } = await openHome();
  const answer = vi.fn();
  const options = ['1', '2'].map((value) => ({ value, label: value }));
  await step(() => void editCurve(navigator, { title: 'Curve', options, curve: '1', isEnabled: true }).then(answer));
  await step(() => document.querySelector<HTMLElement>('[role=option][data-testid="pza.curve.2"]')!.click());
  const setLost = (isLost: boolean) => step(() => runInAction(() => (app.connection.isLost = isLost)));
  await setLost(true);
  await press('editor.save');
  expect([answer.mock.calls, app.notices.current?.title]).toEqual([[], 'No server connection']);
  await setLost(false);
  await press('editor.save');
  expect(answer).toHaveBeenCalledWith({ curve: '2', points: undefined });
});
