import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { AppContext } from '../appContext';
import { draw, step, type } from '../navigation/testStage';
import { CommittedField } from './CommittedField';

test('typing is over when the field is left, not when the app is put away', async () => {
  const lifecycle = observable({ isActive: true });
  const commit = vi.fn();
  await draw(
    <AppContext value={{ foreground: new Foreground(lifecycle) } as App}>
      <CommittedField label="Phone" text="" onCommit={commit} />
    </AppContext>,
  );
  const field = document.querySelector('input')!;
  await step(() => field.focus());
  await type(field, '12');
  for (const isActive of [false, true, false, true]) await step(() => (lifecycle.isActive = isActive));
  // So does a browser's window that loses the focus.
  await step(() => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })));
  expect(commit).not.toHaveBeenCalled();
  await type(field, '123');
  await step(() => field.blur());
  expect(commit.mock.calls).toEqual([['123']]);
});
