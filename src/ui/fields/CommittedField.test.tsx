import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import { AppContext } from '../appContext';
import { draw, step, type } from '../navigation/testStage';
import { CommittedField } from './CommittedField';

test('what is being typed goes out once when the app is put away, and typing goes on', async () => {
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
  expect(commit.mock.calls).toEqual([['12']]);
  await type(field, '123');
  await step(() => field.blur());
  expect(commit.mock.calls).toEqual([['12'], ['123']]);
});
