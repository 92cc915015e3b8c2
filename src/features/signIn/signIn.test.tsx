import { beforeAll, expect, test, vi } from 'vitest';
import { makeDevice } from '../../../tests/device';
import type { App } from '../../core/app';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { route } from '../../ui/navigation/navigator';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import { brandOf } from '../../ui/theme/brands';
import AccessCodePage from '../lock/AccessCodePage';
import SignInPage from './SignInPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

/** The sign-in page of an app, with its lock and a placeholder for the home. */
async function open(app: App) {
  Object.assign(app.theme, { brand: brandOf() });
  const exit = vi.fn<() => void>();
  const surroundings = {
    routes(address: string) {
      if (address === '/login') return route(address, SignInPage, {});
      if (address === '/lock') return route(address, AccessCodePage, { purpose: 'unlock', close() {} });
      return route(address, () => <h1>Home</h1>, {});
    },
    redirect: () => ({ signedIn: '/main', locked: '/lock' })[app.session.state as string] ?? '/login',
    session: () => app.session.counter,
    address: { show() {} },
    back: { listen: () => () => {} },
    exit,
  };
  const navigator = await drawNavigator(app, surroundings);
  return { navigator, exit };
}

test('"Back" leads from the other forms to the first one, and only from there out of the app', async () => {
  const app = await makeDevice().start();
  const { navigator, exit } = await open(app);
  for (const form of ['registration', 'recovery'] as const) {
    await press(`login.to_${form}`);
    expect(app.login.form).toBe(form);
    await step(() => navigator.back());
    expect([app.login.form, exit.mock.calls.length]).toEqual(['login', 0]);
  }
  await step(() => navigator.back());
  expect(exit).toHaveBeenCalledOnce();
});

test.each([
  { choice: 'biometrics.use', opens: 'Home' },
  { choice: 'biometrics.close', opens: 'Enter access code' },
])(
  'a phone with biometrics offers to unlock the app with them: after "$choice" the next start shows "$opens"',
  async (given) => {
    const ask = vi.fn<() => Promise<boolean>>(async () => true);
    const device = makeDevice({ biometrics: { kinds: async () => ['face'], authenticate: ask } });
    const app = await device.start();
    await open(app);
    await step(() => device.signIn(app));
    await expect.poll(() => texts('h1')).toContain('Set access code');
    for (const digit of '12341234') await press(`passcode.${digit}`);
    await expect.poll(() => document.querySelector(`[data-testid="${given.choice}"]`)).not.toBeNull();
    await press(given.choice);
    await expect.poll(() => texts('h1')).toEqual(['Home']);
    expect([ask.mock.calls.length, (await device.stored()).code]).toEqual([0, '1234']);

    document.body.replaceChildren();
    await open(await device.start());
    await expect.poll(() => texts('h1')).toContain(given.opens);
  },
);
