import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { act, type ReactNode, useEffect } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { lazy } from './lazy';
import { AppNavigator, place, type Surroundings } from './navigator';
import { NavigatorView } from './NavigatorView';
import { useBack, useHolder } from './page';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const Page = ({ text, children }: { text: string; children?: ReactNode }) => (
  <p>
    {text}
    {children}
  </p>
);

let root: Root;
let navigator: AppNavigator;
const session = observable({ number: 0, isSignedIn: true });
const surroundings = {
  routes: (address: string) =>
    address === '/nowhere'
      ? undefined
      : place(address.split('?')[0]!, Page, { text: address }, { parent: address === '/main' ? undefined : '/main' }),
  redirect: (address: string) => (session.isSignedIn ? address : '/login'),
  session: () => session.number,
  address: { show: vi.fn<(address: string) => void>() },
  back: { listen: () => () => {} },
  exit: vi.fn<() => void>(),
} satisfies Surroundings;

beforeEach(async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  runInAction(() => Object.assign(session, { number: 0, isSignedIn: true }));
  navigator = new AppNavigator();
  navigator.connect(surroundings);
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => {
    navigator.go('/main');
    root.render(<NavigatorView navigator={navigator} />);
  });
});

afterEach(() => act(async () => root.unmount()));

/** What is open and not covered, from the bottom up. */
const seen = () =>
  [...document.querySelectorAll<HTMLElement>('p')]
    .filter((element) => !element.closest('[style*="none"]'))
    .map((element) => element.textContent);

test('"Back" asks the innermost rule, then closes the top, then goes to the parent, then leaves the app', async () => {
  const heard: string[] = [];
  const Rule = ({ name }: { name: string }) => {
    useBack(() => heard.push(name));
    return null;
  };
  const Ruled = () => {
    useBack(() => heard.push('page'));
    return <Rule name="inner" />;
  };
  const back = () => act(async () => navigator.back());

  await act(async () => navigator.go('/device/12'));
  let answer: Promise<unknown> | undefined;
  await act(async () => void (answer = navigator.push(Page, { text: 'pushed' })));
  await act(async () => void navigator.sheet(Ruled, {}));
  await back();
  expect(heard).toEqual(['inner']);

  await act(async () => navigator.go('/device/12'));
  expect(await answer).toBeUndefined();
  await act(async () => void navigator.push(Page, { text: 'pushed' }));
  await back();
  expect(seen()).toEqual(['/device/12']);
  await back();
  expect(seen()).toEqual(['/main']);
  expect(surroundings.exit).not.toHaveBeenCalled();
  await back();
  expect(surroundings.exit).toHaveBeenCalledOnce();
});

test('an address with the same key keeps its page, an unknown one ends at the home', async () => {
  await act(async () => navigator.go('/devices'));
  const element = document.querySelector('p');
  await act(async () => navigator.go('/devices?sort=name'));
  expect(document.querySelector('p')).toBe(element);
  expect(seen()).toEqual(['/devices?sort=name']);
  await act(async () => navigator.go('/nowhere'));
  expect(seen()).toEqual(['/main']);
  expect(surroundings.address.show).toHaveBeenLastCalledWith('/main');
});

test('another session closes all but what stays, and leads where it must', async () => {
  await act(async () => {
    void navigator.push(Page, { text: 'settings' });
    void navigator.dialog(Page, { text: 'Sign in again.' }, { stays: true });
  });
  await act(async () => runInAction(() => Object.assign(session, { number: 1, isSignedIn: false })));
  expect(seen()).toEqual(['/login', 'Sign in again.']);

  const before = document.querySelector('p');
  await act(async () => runInAction(() => (session.number = 2)));
  expect(seen()).toEqual(['/login', 'Sign in again.']);
  expect(document.querySelector('p')).not.toBe(before);
});

describe('a covered page', () => {
  test('rests, and is drawn once when it returns', async () => {
    const value = observable.box(0);
    const draw = vi.fn<() => void>();
    const effects: string[] = [];
    const holder = { open: () => effects.push('open'), close: () => effects.push('close') };
    const Live = observer(function Live() {
      draw();
      useHolder(() => holder);
      useEffect(() => {
        effects.push('shown');
        return () => void effects.push('hidden');
      }, []);
      return <p>{value.get()}</p>;
    });
    await act(async () => void navigator.push(Live, {}));
    await act(async () => void navigator.push(Page, { text: 'cover' }));
    expect(effects).toEqual(['open', 'shown', 'hidden']);

    draw.mockClear();
    for (let change = 1; change <= 1000; change++) await act(async () => runInAction(() => value.set(change)));
    expect(draw).toHaveBeenCalledTimes(0);
    await act(async () => navigator.back());
    expect(draw).toHaveBeenCalledTimes(1);
    expect(seen()).toEqual(['1000']);

    await act(async () => navigator.back());
    expect(effects).toEqual(['open', 'shown', 'hidden', 'shown', 'hidden', 'close']);
  });
});

test('a page whose code does not come shows an error that can be left, and is tried again', async () => {
  let isOnline = false;
  const Remote = lazy<object>(async () => {
    if (!isOnline) throw new Error('No connection');
    return { default: () => <p>here</p> };
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await act(async () => void navigator.push(Remote, {}));
  expect(seen()).toEqual(['Error']);
  await act(async () => document.querySelector<HTMLElement>('[data-testid="nav.back"]')!.click());
  expect(seen()).toEqual(['/main']);

  isOnline = true;
  await act(async () => void navigator.push(Remote, {}));
  expect(seen()).toEqual(['here']);
});
