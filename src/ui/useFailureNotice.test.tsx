import { observable, runInAction } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Notices } from '../core/notices';
import { drawNavigator, press, step } from './navigation/testStage';
import { useFailureNotice } from './useFailureNotice';
import { useTaskRunner } from './useTaskRunner';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test.each<
  [string, told: boolean, meanwhile: (stage: { back: () => Promise<void>; app: { access: object } }) => unknown]
>([
  ['shows a notice while the page is covered', true, () => undefined],
  ['shows no notice once the user is back on the page', false, ({ back }) => back()],
  ['shows no notice in another account', false, ({ app }) => Object.assign(app.access, { epoch: 1 })],
])('a failure of running work %s', async (_name, isShown, meanwhile) => {
  const work = observable({ isRunning: true, error: '' });
  const Page = () => {
    useFailureNotice(
      () => work.isRunning,
      () => work.error,
    );
    return null;
  };
  const app = { access: { epoch: 0 }, notices: new Notices() };
  const navigator = await drawNavigator(app);
  await step(() => void navigator.push(Page, {}));
  await step(() => void navigator.push(Event, {}));
  await meanwhile({ back: () => press('Seen'), app });
  await step(() => runInAction(() => Object.assign(work, { isRunning: false, error: 'Refused' })));
  expect(app.notices.current?.title).toBe(isShown ? 'Refused' : undefined);
});

test('a failure while the page slides out shows a notice', async () => {
  const app = { access: { epoch: 0 }, notices: new Notices() };
  const navigator = await drawNavigator(app);
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  Object.assign(Element.prototype, { animate: () => ({ finished: new Promise(() => {}) }) });
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'animate'));
  const work = observable({ isRunning: true, error: '' });
  let fail = (_error: Error) => {};
  const Holding = () => {
    useFailureNotice(
      () => work.isRunning,
      () => work.error,
    );
    return null;
  };
  const Working = () => {
    const { run } = useTaskRunner(String);
    return <button onClick={() => void run(() => new Promise((_, refuse) => (fail = refuse)))}>Save</button>;
  };
  for (const [Page, end, notice] of [
    [Holding, () => runInAction(() => Object.assign(work, { isRunning: false, error: 'Refused' })), 'Refused'],
    [Working, () => fail(new Error('Offline')), 'Error: Offline'],
  ] as const) {
    await step(() => void navigator.push(Page, {}));
    if (Page === Working) await press('Save');
    await step(() => navigator.back());
    await step(end);
    expect([navigator.entries.length > 0, app.notices.current?.title]).toEqual([true, notice]);
  }
});
