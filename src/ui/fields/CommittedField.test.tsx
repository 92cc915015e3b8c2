import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Activity, type ReactNode, useLayoutEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import { route, type NavigatorHost } from '../navigation/navigator';
import { draw, drawNavigator, press, step, type } from '../navigation/testStage';
import { CommittedField } from './CommittedField';
import { NumberEditor } from './NumberEditor';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

/** For a home whose tabs have addresses. */
const hostWith = (Home: (props: { tab: string }) => ReactNode): NavigatorHost => ({
  routes: (tab) => route('home', Home, { tab }),
  redirect: (address) => address,
  session: () => 1,
  address: { show: () => {} },
  back: { listen: () => () => {} },
  exit: () => {},
});

async function typeInto(field: HTMLInputElement, text: string, isComposing = false) {
  await step(() => field.focus());
  await type(field, text, isComposing);
}

const fieldViews: [string, (commit: (typed: string | number) => void) => ReactNode][] = [
  ['a text', (commit) => <CommittedField label="Phone" text="9" onCommit={commit} />],
  [
    'a number',
    (set) => (
      <NumberEditor bound={{ value: 9, isBusy: false, isEnabled: true, set }} range={{ min: 5, max: 9999, step: 1 }} />
    ),
  ],
];

test.each(fieldViews)(
  '%s is committed when the user leaves its field or goes back, not on Escape or when something else hides or removes it',
  async (_name, draw) => {
    const lifecycle = observable({ isActive: true });
    const services = { foreground: new Foreground(lifecycle) };
    const navigator = await drawNavigator(
      services,
      hostWith(() => null),
    );
    const commit = vi.fn();
    const isThere = observable.box(true);
    const Page = observer(() => isThere.get() && draw(commit));
    const openPage = () => step(() => navigator.push(Page, {}));
    await openPage();
    const field = document.querySelector('input')!;
    await typeInto(field, '12');
    for (const isActive of [false, true, false, true]) await step(() => (lifecycle.isActive = isActive));
    // Browsers also send this when their window loses the focus.
    await step(() => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })));
    await step(() => void navigator.push(Event, {}));
    await press('Seen');
    expect([commit.mock.calls, field.value, document.activeElement]).toEqual([[], '12', field]);
    await step(() => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })));
    expect([commit.mock.calls, field.value, document.activeElement]).toEqual([[], '9', document.body]);
    await typeInto(field, '123');
    await step(() => field.blur());
    await typeInto(field, '1234');
    await step(() => navigator.back());
    expect(commit.mock.calls.map(String)).toEqual(['123', '1234']);

    const openLink = () => navigator.go('/main');
    for (const ways of [[openLink], [() => navigator.sheet(Event, {}), openLink], [() => isThere.set(false)]]) {
      await openPage();
      await typeInto(document.querySelector('input')!, '56');
      for (const way of ways) await step(way);
      expect([commit.mock.calls.length, document.querySelector('input')]).toEqual([2, null]);
    }
  },
);

test('a text that is being typed outlasts a lock, but is not committed during one; a locked field follows its value', async () => {
  const isLocked = observable.box(false);
  const text = observable.box('9');
  const commit = vi.fn();
  const Field = observer(() => (
    <CommittedField label="Phone" text={text.get()} isDisabled={isLocked.get()} onCommit={commit} />
  ));
  await draw(<Field />);
  const field = document.querySelector('input')!;
  await typeInto(field, '12');
  for (const isOn of [true, false]) await step(() => isLocked.set(isOn));
  await step(() => field.blur());
  expect(commit.mock.calls).toEqual([['12']]);
  await typeInto(field, '34');
  await step(() => isLocked.set(true));
  await step(() => field.blur());
  expect([commit.mock.calls.length, field.value]).toEqual([1, '9']);
  await step(() => field.focus());
  await step(() => text.set('8'));
  expect(field.value).toBe('8');
});

test.each(
  fieldViews.flatMap(([name, draw]) => [
    [name, 'visible', draw, []] as const,
    [name, 'covered', draw, [Event]] as const,
  ]),
)(
  '%s half typed on a %s tab of the home is discarded when a link leads to another tab',
  async (...[, , draw, pagesAbove]) => {
    const commit = vi.fn();
    const input = () => document.querySelector('input')!;
    function Home({ tab }: { tab: string }) {
      const isShown = tab === '/main';
      // Browsers do the same once the field is hidden.
      useLayoutEffect(() => {
        if (isShown) return;
        input().dispatchEvent(new CompositionEvent('compositionend', { bubbles: true }));
        input().blur();
      }, [isShown]);
      return (
        <>
          <Activity mode={isShown ? 'visible' : 'hidden'}>{draw(commit)}</Activity>
          <input type="search" />
        </>
      );
    }
    const navigator = await drawNavigator({}, hostWith(Home));
    await typeInto(input(), '2', true);
    // Browsers don't focus hidden elements either.
    const { focus } = HTMLElement.prototype;
    const focusIfVisible = (field: HTMLElement) => field.closest('[style*="display: none"]') || focus.call(field);
    vi.spyOn(input(), 'focus').mockImplementation(() => void focusIfVisible(input()));
    for (const Page of pagesAbove) await step(() => void navigator.push(Page, {}));
    await step(() => navigator.go('/journals'));
    await step(() => document.querySelector<HTMLElement>('[type=search]')!.focus());
    await step(() => navigator.go('/main'));
    expect(input().value).toBe('9');
    for (const act of [() => input().focus(), () => input().blur()]) await step(act);
    expect(commit).not.toHaveBeenCalled();
  },
);
