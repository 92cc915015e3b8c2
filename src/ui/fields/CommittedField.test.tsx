import { observable } from 'mobx';
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import { place, type Surroundings } from '../navigation/navigator';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { CommittedField } from './CommittedField';
import { NumberEditor } from './NumberEditor';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

const surroundings: Surroundings = {
  routes: (address) => place(address, () => null, {}),
  redirect: (address) => address,
  session: () => 1,
  address: { show: () => {} },
  back: { listen: () => () => {} },
  exit: () => {},
};

test.each<[string, (commit: (typed: string | number) => void) => ReactNode]>([
  ['a text', (commit) => <CommittedField label="Phone" text="" onCommit={commit} />],
  [
    'a number',
    (set) => (
      <NumberEditor bound={{ value: 9, isBusy: false, isEnabled: true, set }} range={{ min: 5, max: 9999, step: 1 }} />
    ),
  ],
])(
  '%s is typed when its field or page is left, not when the app is put away, an event shown or a link opened',
  async (_name, draw) => {
    const lifecycle = observable({ isActive: true });
    const navigator = await drawNavigator({ foreground: new Foreground(lifecycle) }, surroundings);
    const commit = vi.fn();
    await step(() => navigator.push(() => draw(commit), {}));
    const field = document.querySelector('input')!;
    await step(() => field.focus());
    await type(field, '12');
    for (const isActive of [false, true, false, true]) await step(() => (lifecycle.isActive = isActive));
    // So does a browser's window that loses the focus.
    await step(() => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })));
    await step(() => void navigator.push(Event, {}));
    await press('Seen');
    expect([commit.mock.calls, field.value, document.activeElement]).toEqual([[], '12', field]);
    await type(field, '123');
    await step(() => field.blur());
    await step(() => field.focus());
    await type(field, '1234');
    await step(() => navigator.back());
    expect(commit.mock.calls.map(String)).toEqual(['123', '1234']);
    for (const cover of [() => {}, () => navigator.sheet(Event, {})]) {
      await step(() => navigator.push(() => draw(commit), {}));
      await step(() => document.querySelector('input')!.focus());
      await type(document.querySelector('input')!, '56');
      await step(cover);
      await step(() => navigator.go('/main'));
      expect([commit.mock.calls.length, document.querySelector('input')]).toEqual([2, null]);
    }
  },
);
