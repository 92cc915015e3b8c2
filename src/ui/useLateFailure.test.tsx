import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { Notices } from '../core/notices';
import { drawNavigator, press, step } from './navigation/testStage';
import { useLateFailure } from './useLateFailure';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test.each<
  [string, told: boolean, meanwhile: (stage: { back: () => Promise<void>; app: { access: object } }) => unknown]
>([
  ['tells whoever has left', true, () => undefined],
  ['is silent for whoever is back to see it', false, ({ back }) => back()],
  ['is silent in another account', false, ({ app }) => Object.assign(app.access, { epoch: 1 })],
])('a failure of what goes on %s', async (_name, told, meanwhile) => {
  const work = observable({ isRunning: true, error: '' });
  const Page = () => {
    useLateFailure(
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
  expect(app.notices.current?.title).toBe(told ? 'Refused' : undefined);
});
