import { expect, it } from 'vitest';
import type { App } from '../../core/app';
import { setTexts } from '../../core/texts/translate';
import { AppContext } from '../appContext';
import { draw, step, texts, type } from '../navigation/testStage';
import { localBound } from './localBound';
import type { Position } from './position';
import { PositionField } from './PositionField';

setTexts('en', {});

it('marks an unreadable position each time it is typed', async () => {
  const bound = localBound<Position | undefined>(undefined);
  await draw(
    <AppContext value={{} as App}>
      <PositionField label="Place" bound={bound} />
    </AppContext>,
  );
  const field = document.querySelector('input')!;
  const marksAfter = async (...typed: string[]) => {
    await step(() => field.focus());
    for (const text of typed) await type(field, text);
    await step(() => field.blur());
    return [field.value, texts('[role="alert"]').length];
  };
  expect(await marksAfter('north')).toEqual(['north', 1]);
  expect(await marksAfter('nort', 'north')).toEqual(['north', 1]);
  await step(() => bound.set({ latitude: 59.94, longitude: 30.31 }));
  expect([field.value, texts('[role="alert"]').length]).toEqual(['59.94, 30.31', 0]);
  expect(await marksAfter('55.75, 37.62')).toEqual(['55.75, 37.62', 0]);
  expect(bound.value).toBeDefined();
});
