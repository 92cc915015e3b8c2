import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext } from '../../ui/appContext';
import { AppNavigator, place } from '../../ui/navigation/navigator';
import { NavigatorView } from '../../ui/navigation/NavigatorView';
import { draw, press, step } from '../../ui/navigation/testStage';
import { brandOf } from '../../ui/theme/brands';
import SignInPage from './SignInPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

test('"Back" leads from the other forms to the first one, and only from there out of the app', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const app = await makeDevice().start();
  Object.assign(app.theme, { brand: brandOf() });
  const navigator = new AppNavigator();
  const exit = vi.fn<() => void>();
  const surroundings = {
    routes: (address: string) => place(address, SignInPage, {}),
    redirect: () => '/login',
    session: () => app.session.counter,
    address: { show() {} },
    back: { listen: () => () => {} },
    exit,
  };
  onTestFinished(navigator.connect(surroundings));
  navigator.go('/login');
  await draw(
    <AppContext value={app}>
      <NavigatorView navigator={navigator} />
    </AppContext>,
  );
  for (const form of ['registration', 'recovery'] as const) {
    await press(`login.to_${form}`);
    expect(app.login.form).toBe(form);
    await step(() => navigator.back());
    expect([app.login.form, exit.mock.calls.length]).toEqual(['login', 0]);
  }
  await step(() => navigator.back());
  expect(exit).toHaveBeenCalledOnce();
});
