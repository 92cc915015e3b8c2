import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { TitleBar } from '../frames/TitleBar';
import { lazy } from './lazy';
import { type AppNavigator, route, type NavigatorHost } from './navigator';
import { useBack, useHolder, usePageAddress } from './page';
import { drawNavigator, press, step, texts } from './testStage';

const Page = ({ text, children }: { text: string; children?: ReactNode }) => (
  <p>
    {text}
    {children}
  </p>
);

let navigator: AppNavigator;
const session = observable({ number: 0, isSignedIn: true });
const host = {
  routes: (address: string) =>
    address === '/nowhere'
      ? undefined
      : route(address.split('?')[0]!, Page, { text: address }, { parent: address === '/main' ? undefined : '/main' }),
  redirect: (address: string) => (session.isSignedIn ? address : '/login'),
  session: () => session.number,
  address: { show: vi.fn<(address: string) => void>() },
  back: { listen: () => () => {} },
  exit: vi.fn<() => void>(),
} satisfies NavigatorHost;

beforeEach(async () => {
  runInAction(() => Object.assign(session, { number: 0, isSignedIn: true }));
  navigator = await drawNavigator({}, host);
});

test('"Back" asks the innermost rule, then closes the top, then goes to the parent, then leaves the app', async () => {
  const calledRules: string[] = [];
  const Rule = ({ name }: { name: string }) => {
    useBack(() => calledRules.push(name));
    return null;
  };
  const Ruled = () => {
    useBack(() => calledRules.push('page'));
    return <Rule name="inner" />;
  };
  const back = () => step(() => navigator.back());

  await step(() => navigator.go('/device/12'));
  let answer: Promise<unknown> | undefined;
  await step(() => (answer = navigator.push(Page, { text: 'pushed' })));
  await step(() => navigator.sheet(Ruled, {}));
  await back();
  expect(calledRules).toEqual(['inner']);

  await step(() => navigator.go('/device/12'));
  expect(await answer).toBeUndefined();
  await step(() => navigator.push(Page, { text: 'pushed' }));
  await back();
  expect(texts('p')).toEqual(['/device/12']);
  await back();
  expect(texts('p')).toEqual(['/main']);
  expect(host.exit).not.toHaveBeenCalled();
  await back();
  expect(host.exit).toHaveBeenCalledOnce();
});

test('an address with the same key keeps its page, an unknown one leads to the home', async () => {
  await step(() => navigator.go('/devices'));
  const element = document.querySelector('p');
  await step(() => navigator.go('/devices?sort=name'));
  expect(document.querySelector('p')).toBe(element);
  expect(texts('p')).toEqual(['/devices?sort=name']);
  await step(() => navigator.go('/nowhere'));
  expect(texts('p')).toEqual(['/main']);
  expect(host.address.show).toHaveBeenLastCalledWith('/main');
});

test('an address waits until the user agrees to leave each page with unsaved changes that it closes', async () => {
  await step(() => navigator.go('/device/12'));
  await step(() => navigator.push(Page, { text: 'pushed' }));
  const askedPages: number[] = [];
  let canLeaveBottom = false;
  for (const [at, entry] of navigator.entries.entries())
    entry.confirmLeaving = async () => askedPages.push(at) > 0 && (at > 0 || canLeaveBottom);
  await step(() => navigator.leaveFor('/devices'));
  expect([askedPages.splice(0), navigator.address]).toEqual([[1, 0], '/device/12']);
  await step(() => navigator.leaveFor('/device/12'));
  expect([askedPages.splice(0), texts('p')]).toEqual([[1], ['/device/12']]);
  canLeaveBottom = true;
  await step(() => navigator.leaveFor('/devices'));
  expect([askedPages, texts('p')]).toEqual([[0], ['/devices']]);
});

test('the browser shows the address of the topmost page that has one', async () => {
  const Addressed = () => {
    usePageAddress('/device/12');
    return null;
  };
  const shownAddress = () => host.address.show.mock.lastCall;
  await step(() => navigator.go('/devices'));
  await step(() => navigator.push(Addressed, {}));
  await step(() => navigator.push(Page, { text: 'settings' }));
  expect(shownAddress()).toEqual(['/device/12']);
  await step(() => navigator.back());
  await step(() => navigator.back());
  expect(shownAddress()).toEqual(['/devices']);
});

test('a new session closes all entries but those that stay, and follows the redirect', async () => {
  await step(() => {
    navigator.push(Page, { text: 'settings' });
    navigator.dialog(Page, { text: 'Sign in again.' }, { stays: true });
  });
  await step(() => runInAction(() => Object.assign(session, { number: 1, isSignedIn: false })));
  expect(texts('p')).toEqual(['/login', 'Sign in again.']);

  const elementBefore = document.querySelector('p');
  await step(() => runInAction(() => (session.number = 2)));
  expect(texts('p')).toEqual(['/login', 'Sign in again.']);
  expect(document.querySelector('p')).not.toBe(elementBefore);
});

test('a covered page is not redrawn until it is uncovered, and then once', async () => {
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
  await step(() => navigator.push(Live, {}));
  await step(() => navigator.push(Page, { text: 'cover' }));
  expect(effects).toEqual(['open', 'shown', 'hidden']);

  draw.mockClear();
  await step(() => {
    for (let change = 1; change <= 1000; change++) runInAction(() => value.set(change));
  });
  expect(draw).toHaveBeenCalledTimes(0);
  await step(() => navigator.back());
  expect(draw).toHaveBeenCalledTimes(1);
  expect(texts('p')).toEqual(['1000']);

  await step(() => navigator.back());
  expect(effects).toEqual(['open', 'shown', 'hidden', 'shown', 'hidden', 'close']);
});

test('a page whose code cannot be fetched shows an error, and can be left or retried', async () => {
  let isOnline = false;
  const Remote = lazy<object>(async () => {
    if (!isOnline) throw new Error('No connection');
    return { default: () => <p>here</p> };
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await step(() => navigator.push(Remote, {}));
  expect(texts('p')).toEqual(['Error']);
  await press('nav.back');
  expect(texts('p')).toEqual(['/main']);

  await step(() => navigator.push(Remote, {}));
  expect(texts('p')).toEqual(['Error']);
  isOnline = true;
  await press('nav.retry');
  expect(texts('p')).toEqual(['here']);
});

test('the heading of the top page is announced, and is the title of the browser tab', async () => {
  const Titled = ({ title }: { title: string }) => <TitleBar title={title} />;
  const announcedTitles = () => [document.title, ...texts('[aria-live]')];
  const appName = document.title;
  await step(() => navigator.push(Titled, { title: 'Friends' }));
  expect(announcedTitles()).toEqual(['Friends', 'Friends']);
  await step(() => navigator.push(Titled, { title: 'Anna' }));
  expect(announcedTitles()).toEqual(['Anna', 'Anna']);
  await step(() => navigator.back());
  expect(announcedTitles()).toEqual(['Friends', 'Friends']);
  await step(() => navigator.back());
  expect(announcedTitles()).toEqual([appName, '']);
});

test('going back restores the focus, or focuses the page if the element is disabled by then', async () => {
  const navigator = await drawNavigator();
  await step(() => void navigator.push(() => <button>Open</button>, {}));
  const button = document.querySelector('button')!;
  const comeBack = async () => {
    await step(() => void navigator.push(() => <h2>Above</h2>, {}));
    await step(() => navigator.back());
    return document.activeElement;
  };
  button.focus();
  expect(await comeBack()).toBe(button);
  button.disabled = true;
  expect(await comeBack()).toBe(button.closest('[tabindex]'));
});
